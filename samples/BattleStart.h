#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/core/GameType.h"

namespace tess::samples {

// Begins a battle on the map of its scene: the battle's own scene joins it. With a --server, all who come there meet in one room.
class BattleStart : public Component, public RealtimeListener {
    COMPONENT(BattleStart, Component)

public:
    GameType gameType = GameType::shooter;

protected:
    void created() override;
    void connected() override;
    void authenticationFailed(wire::Reason reason) override;
    void disconnected() override;
    void roomJoined() override;
    void gui() override;

private:
    Routine logIn();

    std::string trouble_;    // why there is no battle
};

}

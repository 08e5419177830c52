#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/ui/Label.h"
#include "game/core/GameType.h"

namespace tess {

// The lobby of a private room or a squad: who has come, until the master begins the battle for all.
class PrivateRoomMenu : public Component, public RealtimeListener {
    COMPONENT(PrivateRoomMenu, Component)

public:
    Ref<Label> players;
    Ref<Object> startButton;    // the master's

    void onPlay();
    void onBack();

protected:
    void created() override;
    void start() override;
    void update() override;
    void destroyed() override;
    void roomChanged(const Table& changes) override;

private:
    GameType gameType_ = GameType::none;
    int map_ = 0;    // chosen when the room was made
};

}

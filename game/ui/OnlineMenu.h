#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/GameType.h"

namespace tess {

// The page where the player chooses what to play. While it is shown the client stays connected, and it tells how many
// others there are.
class OnlineMenu : public Component, public RealtimeListener {
    COMPONENT(OnlineMenu, Component)

public:
    static inline GameType gameMode = GameType::shooter;
    Ref<Label> onlineLabel, regionLabel, rooms;
    Ref<Button> createButton;    // for VIP players

    void SelectMode(GameType mode);    // and into a battle of it
    void onCreateServer();
    void onSelectRegion();

protected:
    void start() override;
    void enabled() override;
    void update() override;
    void destroyed() override;

    void connected() override { isValid_ = false; }
    void disconnected() override;
    void roomListReceived() override { isValid_ = false; }
    void roomListUpdated() override { isValid_ = false; }

private:
    bool isValid_ = false;    // what the labels show
};

}

#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Runs a battle from the moment its map is there until it is left.
class BattleControllerScript : public Component {
    COMPONENT(BattleControllerScript, Component)

public:
    enum class GameProcess { start, game, restart, end, exit };

    bool isReconnecting = false;
    GameProcess gameProcess = GameProcess::start;
    Ref<Object> tutorialGO;    // none outside the tutorial

    void ExitGame();    // leaves the room, for the menu

protected:
    void created() override;
    void start() override;
    void destroyed() override;
};

}

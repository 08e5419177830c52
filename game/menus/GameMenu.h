#pragma once

#include "game/ui/Tes2Menu.h"

namespace tess {

// The menu during a battle. The battle goes on behind it.
class GameMenu : public Tes2Menu {
    COMPONENT(GameMenu, Tes2Menu)

public:
    Ref<Object> changeTeam;    // shown in battles with teams

    void Resume() { object().setActive(false); }
    void ExitMain();
    void ChangeTeam();

protected:
    void enabled() override;
};

}

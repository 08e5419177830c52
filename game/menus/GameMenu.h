#pragma once

#include "game/ui/Tes2Menu.h"

namespace tess {

// The menu over a battle, which goes on meanwhile.
class GameMenu : public Tes2Menu {
    COMPONENT(GameMenu, Tes2Menu)

public:
    Ref<Object> changeTeam;    // shown where there are teams

    void Resume() { object().setActive(false); }
    void ExitMain();
    void ChangeTeam();

protected:
    void enabled() override;
};

}

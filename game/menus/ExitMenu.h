#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Asks the player before he leaves the program or a battle.
class ExitMenu : public Component {
    COMPONENT(ExitMenu, Component)

public:
    void OnExitButton();       // leaves the battle for the menu
    void OnAppExitButton();    // ends the program
    void OnCancelButton();
};

}

#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Asks before the program, or a battle, is left.
class ExitMenu : public Component {
    COMPONENT(ExitMenu, Component)

public:
    void OnExitButton();       // to the menu
    void OnAppExitButton();    // out of the program
    void OnCancelButton();
};

}

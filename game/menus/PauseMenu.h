#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Lets the Escape key close a full-screen menu.
class PauseMenu : public Component {
    COMPONENT(PauseMenu, Component)

public:
    void ResumeGame();
};

}

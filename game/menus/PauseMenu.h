#pragma once

#include "engine/scene/Component.h"

namespace tess {

// On a full-screen menu that can be left as it is.
class PauseMenu : public Component {
    COMPONENT(PauseMenu, Component)

public:
    void ResumeGame();
};

}

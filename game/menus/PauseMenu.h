#pragma once

#include "engine/scene/Component.h"

namespace tess {

// On a full-screen menu that Escape may close.
class PauseMenu : public Component {
    COMPONENT(PauseMenu, Component)

public:
    void ResumeGame();
};

}

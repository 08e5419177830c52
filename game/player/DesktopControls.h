#pragma once

#include "engine/scene/Component.h"

#include <bitset>

namespace tess {

// Presses the battle's controls for keyboard and mouse, as the buttons on the screen do for fingers: left button "Fire1", right
// button aims, Shift sprints, R, C, Z, Q and the digits. Movement and look come through the touch controller.
class DesktopControls : public Component {
    COMPONENT(DesktopControls, Component)

protected:
    void update() override;

private:
    std::bitset<32> wasTapped_;    // controls whose key went down and up within the last frame
};

}

#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A touch button of the battle that the player can press while other fingers walk and look around.
class HUDTouchBase : public Component {
    COMPONENT(HUDTouchBase, Component)

public:
    Name zone = "ZONE";    // zone of the touch controller that the button covers
};

}

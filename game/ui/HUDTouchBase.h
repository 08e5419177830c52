#pragma once

#include "engine/scene/Component.h"

namespace tess {

// A widget of the battle that fingers press while others move and look.
class HUDTouchBase : public Component {
    COMPONENT(HUDTouchBase, Component)

public:
    Name zone = "ZONE";    // of the touch controller, which it stands for
};

}

#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Stands behind a vehicle, in the direction in which its player looks, and before any wall.
class ChaseCamera : public Component {
    COMPONENT(ChaseCamera, Component)

public:
    float distance = 5.5f, height = 1.9f;    // metres; the height is that of the point which it looks at
    float tilt = 12;                         // degrees that it looks down when its player looks ahead
    void look(float yaw, float pitch);

private:
    float lift_ = 0;    // degrees that it looks down more, because a wall is close behind the vehicle
};

}

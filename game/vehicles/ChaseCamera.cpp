#include "game/vehicles/ChaseCamera.h"

#include "engine/scene/Object.h"
#include "game/player/SmoothFollow.h"

#include <algorithm>

namespace tess {

void ChaseCamera::describe(Describe<ChaseCamera>& camera) {
    camera.field("distance", &ChaseCamera::distance).field("height", &ChaseCamera::height).field("tilt", &ChaseCamera::tilt);
}

void ChaseCamera::look(float yaw, float pitch) {
    constexpr float lowest = -25, highest = 70;    // degrees that it looks down
    const Quaternion view = rotationFromAngles({std::clamp(tilt - pitch, lowest, highest), yaw, 0});
    const Vector3 target = object().parent()->transform().position() + up * height;
    transform().setPose(target - view * forward * SmoothFollow::roomBehind(target, view, distance), view);
}

}

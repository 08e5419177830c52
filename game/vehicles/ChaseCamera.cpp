/*
 * Keeps the camera behind a point above the parent vehicle. look() takes the player's angles,
 * picks a steeper view when a wall leaves little room, eases towards it and stands as far back as
 * that view allows.
 */
#include "game/vehicles/ChaseCamera.h"

#include "engine/base/Clock.h"
#include "engine/scene/Object.h"
#include "game/player/SmoothFollow.h"

#include <algorithm>

namespace tess {

void ChaseCamera::describe(Describe<ChaseCamera>& camera) {
    camera.field("distance", &ChaseCamera::distance).field("height", &ChaseCamera::height).field("tilt", &ChaseCamera::tilt);
}

void ChaseCamera::look(float yaw, float pitch) {
    constexpr float lowest = -25, highest = 70;    // degrees that it looks down
    const Vector3 target = object().parent()->transform().position() + up * height;
    auto viewFrom = [&](float lift) {
        return rotationFromAngles({std::clamp(tilt - pitch + lift, lowest, highest), yaw, 0});
    };
    auto room = [&](float lift) { return SmoothFollow::roomBehind(target, viewFrom(lift), distance); };

    constexpr float enough = 3, liftedASecond = 150;
    float wanted = 0;
    // With less than 3 metres behind, steeper views are tried in turn. One is taken only if it
    // gives more room, so equal room keeps the flatter view.
    for (float lift : {15.f, 30.f, 45.f}) {
        if (room(wanted) >= enough) break;
        if (room(lift) > room(wanted)) wanted = lift;
    }
    lift_ = moveTowards(lift_, wanted, liftedASecond * frameTime());
    const Quaternion view = viewFrom(lift_);
    transform().setPose(target - view * forward * room(lift_), view);
}

}

#include "game/player/places.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/world/ActionAreaScript.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>
#include <array>

namespace tess {

namespace {

// A ray meets only surfaces that it goes into. So the nearest surface above a free place is a ceiling, which a ray from below meets,
// and the one above a place in the cubes is a ground, which only a ray from above meets.
bool isInCubes(Vector3 place) {
    const float height = Tess::WHS ? static_cast<float>(Tess::WHS->sizeY) + 1 - place.y : 0;
    if (height <= 0) return false;
    const LayerMask cubes = layerBit(GameLayer::World);
    const std::vector<RayHit> grounds = physics::raycastAll(place + up * height, -up, height, cubes);
    if (grounds.empty()) return false;
    const std::optional<RayHit> ceiling = physics::raycast(place, up, height, cubes);
    return !ceiling || height - grounds.back().distance < ceiling->distance;
}

// The air of a lift holds an avatar still at its top.
bool isLiftedBy(const ActionAreaScript& area, Vector3 feet) {
    constexpr float around = 2;    // metres
    const Vector3 a(area.x1, area.y1, area.z1), b(area.x2, area.y2, area.z2);
    return area.areaType == ActionAreaScript::lift &&
           glm::distance(feet, glm::clamp(feet, glm::min(a, b), glm::max(a, b))) < around;
}

// Ladders, lifts and water hold an avatar, and so does whatever lies below its feet, even if only their edge rests on it. A wall
// beside the avatar is no ground. `highest`: metres above the ground that a jump reaches.
bool isHeld(Object& avatar, Vector3 feet) {
    constexpr float highest = 1.2f, knees = 0.5f, aside = 0.45f, ofCars = 12;
    // The copy of a driving car may be far from an avatar on its roof.
    if (physics::anyInSphere(feet, ofCars, layerBit(GameLayer::Vehicle))) return true;
    const auto isGround = [&](const RayHit& hit) {
        return !hit.collider->isTrigger() && &hit.collider->object().root() != &avatar.root();
    };
    const auto isHeldAt = [&](Vector3 place) {
        for (float below = 0; below < highest; ++below) {
            if (Tess::WHS && Tess::WHS->GetCubePhysType(place - up * below) != CubePhys::air) return true;
        }
        return std::ranges::any_of(physics::raycastAll(place + up * knees, -up, knees + highest), isGround);
    };
    if (isHeldAt(feet)) return true;
    if (std::ranges::any_of(world().all<ActionAreaScript>(), [&](const auto& area) { return isLiftedBy(*area, feet); }))
        return true;
    for (int i = 0; i < 8; ++i) {
        if (isHeldAt(feet + rotationAbout(up, static_cast<float>(i) * 45) * forward * aside)) return true;
    }
    return false;
}

}

bool isBuried(Vector3 feet) {
    // Where cubes of several shapes touch, some surfaces are missing, so all of the body must be in the cubes.
    constexpr float aside = 0.3f, knees = 0.5f, chest = 1.2f;
    const std::array body{up * knees,
                          up * chest,
                          up * chest + right * aside,
                          up * chest - right * aside,
                          up * knees + forward * aside,
                          up * knees - forward * aside};
    return std::ranges::all_of(body, [&](Vector3 part) { return isInCubes(feet + part); });
}

bool canStay(Object& avatar, Vector3 feet) { return !isBuried(feet) && isHeld(avatar, feet); }

}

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

// Lifts, ladders and water hold avatars, too.
bool isCarriedBy(const ActionAreaScript& area, Vector3 place) {
    constexpr float around = 2;    // metres
    const Vector3 a(area.x1, area.y1, area.z1), b(area.x2, area.y2, area.z2);
    const Vector3 nearest = glm::clamp(place, glm::min(a, b), glm::max(a, b));
    return glm::distance(place, nearest) < around;
}

// The copy of a driving car may be far from an avatar on its roof.
bool isHeld(Object& avatar, Vector3 feet) {
    constexpr float aside = 0.5f, ofCars = 12;    // metres
    if (!physics::overlapSphere(feet, ofCars, layerBit(GameLayer::Vehicle)).empty()) return true;
    const auto isOther = [&](const Ref<Collider>& part) { return &part->object().root() != &avatar.root(); };
    for (float below : {0.f, 0.8f, 1.6f, 2.4f, 3.2f}) {
        const Vector3 place = feet - up * below;
        if (Tess::WHS && Tess::WHS->GetCubePhysType(place) != CubePhys::air) return true;
        if (std::ranges::any_of(physics::overlapSphere(place, aside, allLayers & ~layerBit(zoneLayer)), isOther))
            return true;
    }
    return std::ranges::any_of(world().all<ActionAreaScript>(),
                               [&](const Ref<ActionAreaScript>& area) { return isCarriedBy(*area, feet); });
}

}

bool canStay(Object& avatar, Vector3 feet) {
    // Where cubes of several shapes touch, some surfaces are missing, so all of the body must be in the cubes.
    constexpr float aside = 0.3f, knees = 0.5f, chest = 1.2f;
    const std::array body{up * knees,
                          up * chest,
                          up * chest + right * aside,
                          up * chest - right * aside,
                          up * knees + forward * aside,
                          up * knees - forward * aside};
    return !std::ranges::all_of(body, [&](Vector3 part) { return isInCubes(feet + part); }) && isHeld(avatar, feet);
}

}

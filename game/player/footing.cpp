#include "game/player/footing.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/core/GameLayer.h"

#include <algorithm>
#include <array>

namespace tess::footing {

namespace {

constexpr float knee = 0.75f, halfWidth = 0.35f;    // metres; nobody climbs over things as high as the knee
constexpr float deepestStep = 0.6f;
constexpr LayerMask firm = GameLayerMask::itemsAndSoid | layerBit(GameLayer::Vehicle);

std::optional<RayHit> firstFirm(Vector3 from, Vector3 direction, float length) {
    std::array<RayHit, 4> hits;
    const size_t count = physics::raycastAll(hits, from, direction, length, firm);
    const auto end = hits.begin() + static_cast<ptrdiff_t>(count);
    const auto found = std::find_if(hits.begin(), end, [](const RayHit& hit) { return !hit.collider->isTrigger(); });
    return found != end ? std::optional(*found) : std::nullopt;
}

}

std::optional<Vector3> groundBelow(Vector3 feet, float depth) {
    const auto hit = firstFirm(feet + up * knee, -up, knee + depth);
    return hit ? std::optional(hit->point) : std::nullopt;
}

Vector3 step(Vector3 feet, Vector3 way, bool& grounded) {
    Vector3 level(way.x, 0, way.z);
    if (const float length = glm::length(level); length > 0) {
        if (const auto wall = firstFirm(feet + up * knee, level, length + halfWidth)) {
            const Vector3 normal = normalized(Vector3(wall->normal.x, 0, wall->normal.z));
            level -= std::min(0.f, glm::dot(level, normal)) * normal;
        }
    }
    const Vector3 next = feet + level + up * way.y;
    const auto ground = way.y <= 0 ? groundBelow(next, grounded ? deepestStep : 0) : std::nullopt;
    grounded = ground.has_value();
    return (ground ? *ground : next) - feet;
}

}

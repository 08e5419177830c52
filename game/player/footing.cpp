#include "game/player/footing.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/core/GameLayer.h"

#include <algorithm>
#include <array>

namespace tess::footing {

namespace {

constexpr float knee = 0.75f, halfWidth = 0.35f;    // metres; nobody climbs over things as high as the knee
constexpr float deepestStep = 0.6f, near = 0.15f;
constexpr LayerMask firm = GameLayerMask::itemsAndSoid | layerBit(GameLayer::Vehicle);

std::optional<RayHit> firstFirm(Vector3 from, Vector3 direction, float length) {
    std::array<RayHit, 4> hits;
    const size_t count = physics::raycastAll(hits, from, direction, length, firm);
    const auto end = hits.begin() + static_cast<ptrdiff_t>(count);
    const auto found = std::find_if(hits.begin(), end, [](const RayHit& hit) { return !hit.collider->isTrigger(); });
    return found != end ? std::optional(*found) : std::nullopt;
}

std::optional<Vector3> groundBelow(Vector3 feet, float depth) {
    const auto hit = firstFirm(feet + up * knee, -up, knee + depth);
    return hit ? std::optional(hit->point) : std::nullopt;
}

// An avatar is as round as its capsule below, so its middle can be beside the rail or the edge that it stands on.
bool standOnEdge(Vector3 feet) {
    constexpr float radius = 0.3f, depth = 0.15f;
    const auto touched = physics::overlapSphere(feet + up * (radius - depth), radius, firm);
    return std::ranges::any_of(touched, [](const Ref<Collider>& collider) { return !collider->isTrigger(); });
}

}

bool stand(Vector3 feet) { return groundBelow(feet, near) || standOnEdge(feet); }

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
    const bool isOnEdge = way.y <= 0 && (!ground || ground->y < next.y - near) && standOnEdge(next);
    grounded = ground || isOnEdge;
    if (isOnEdge) return level;
    return (ground ? *ground : next) - feet;
}

}

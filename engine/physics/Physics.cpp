#include "engine/physics/Physics.h"

#include "engine/base/Clock.h"
#include "engine/physics/Contacts.h"
#include "engine/physics/Dynamics.h"
#include "engine/physics/Space.h"

#include <algorithm>

namespace tess::physics {

namespace {

constexpr float sameSurface = 1e-3f;    // hits this close with one normal are the triangles of one face

// Hands each hit to take(solid, distance, normal), which answers how far later hits still matter.
template<class Take>
void cast(Vector3 from, Vector3 direction, float length, LayerMask layers, Take take) {
    if (direction == zero || !(length > 0)) return;
    direction = glm::normalize(direction);

    struct Target final : RayTarget {
        Target(float length, Take& take) : RayTarget(0), length(length), take(take) {}
        void meet(float distance, Vector3 normal) override {
            length = std::min(length, take(*solid, start + distance, solid->place.directionToWorld(normal)));
            reach = std::min(reach, length - start);
        }
        float length;
        float start = 0;
        const Solid* solid = nullptr;
        Take& take;
    } target(length, take);

    Space::get().visitRay(from, direction, target.length, layers, [&](const Solid& solid, const RaySpan& span) {
        if (!solid.isTarget(layers)) return;
        // Starts shortly before the collider: numbers would become coarse over a long way.
        constexpr float around = 0.1f;
        target.solid = &solid;
        target.start = std::max(span.near - around, 0.f);
        target.reach = std::min(span.far + around, target.length) - target.start;
        solid.shape->castRay(solid.place.toLocal(from + direction * target.start), solid.place.directionToLocal(direction),
                             target);
    });
}

RayHit hitOf(const Solid& solid, Vector3 from, Vector3 direction, float distance, Vector3 normal) {
    return {solid.collider, from + normalized(direction) * distance, normal, distance};
}

void collect(std::vector<RayHit>& hits, Vector3 from, Vector3 direction, float length, LayerMask layers) {
    cast(from, direction, length, layers, [&](const Solid& solid, float distance, Vector3 normal) {
        bool known = std::any_of(hits.begin(), hits.end(), [&](const RayHit& hit) {
            return hit.collider == solid.collider && std::abs(hit.distance - distance) < sameSurface &&
                   glm::dot(hit.normal, normal) > 0.999f;
        });
        if (!known) hits.push_back(hitOf(solid, from, direction, distance, normal));
        return unlimited;
    });
    std::sort(hits.begin(), hits.end(), [](const RayHit& a, const RayHit& b) { return a.distance < b.distance; });
}

// Calls found(solid) for colliders that the shape touches, until it answers true.
template<class Found>
void overlapping(const Shape& shape, const Place& place, LayerMask layers, Found found) {
    bool done = false;
    Space::get().visit(shape.bounds(place), layers, [&](const Solid& solid) {
        if (!done && solid.isTarget(layers) && overlap(*solid.shape, solid.place, shape, place)) done = found(solid);
    });
}

bool any(const Shape& shape, const Place& place, LayerMask layers) {
    bool found = false;
    overlapping(shape, place, layers, [&](const Solid&) { return found = true; });
    return found;
}

}

void step() {
    Dynamics::get().step(fixedStep);
    Contacts::get().deliver();
}

void showBetween(float part) { Dynamics::get().showBetween(part); }

void setGravity(Vector3 acceleration) { Dynamics::get().setGravity(acceleration); }

std::optional<RayHit> raycast(Vector3 from, Vector3 direction, float length, LayerMask layers) {
    const Solid* nearest = nullptr;
    Vector3 surface;
    cast(from, direction, length, layers, [&](const Solid& solid, float distance, Vector3 normal) {
        nearest = &solid;
        surface = normal;
        return length = distance;
    });
    if (!nearest) return {};
    return hitOf(*nearest, from, direction, length, surface);
}

std::vector<RayHit> raycastAll(Vector3 from, Vector3 direction, float length, LayerMask layers) {
    std::vector<RayHit> hits;
    collect(hits, from, direction, length, layers);
    return hits;
}

size_t raycastAll(std::span<RayHit> into, Vector3 from, Vector3 direction, float length, LayerMask layers) {
    static std::vector<RayHit> hits;    // keeps its memory
    hits.clear();
    collect(hits, from, direction, length, layers);
    size_t count = std::min(hits.size(), into.size());
    std::copy_n(hits.begin(), count, into.begin());
    return count;
}

std::vector<Ref<Collider>> overlapSphere(Vector3 center, float radius, LayerMask layers) {
    std::vector<Ref<Collider>> found;
    overlapping(*makeCapsule(radius, 0), {glm::mat3(1), center}, layers, [&](const Solid& solid) {
        found.push_back(solid.collider);
        return false;
    });
    return found;
}

bool anyInSphere(Vector3 center, float radius, LayerMask layers) {
    return any(*makeCapsule(radius, 0), {glm::mat3(1), center}, layers);
}

bool anyInCapsule(Vector3 a, Vector3 b, float radius, LayerMask layers) {
    Place place{glm::mat3_cast(rotationBetween(up, b - a)), (a + b) * 0.5f};
    return any(*makeCapsule(radius, glm::distance(a, b) + 2 * radius), place, layers);
}

}

#include "engine/physics/obstacles.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"

namespace tess {

namespace {

constexpr float lightBody = 50;    // kilograms; what forces move and weighs less gives way

bool stops(const Collider& collider, const Collider& mover) {
    const Object& object = collider.object();
    if (collider.isTrigger() || !layersMeet(object.layer(), mover.object().layer()) || object.isBelow(mover.object()))
        return false;
    Ref<RigidBody> body = collider.body();
    return !body || (body->detectsCollisions() && (body->isKinematic() || body->mass() >= lightBody));
}

}

void Obstacles::gather(const Capsule& capsule, Vector3 way, float around, const Collider& mover) {
    all.clear();
    owners.clear();
    Vector3 reach(capsule.radius + around + 0.01f);
    Vector3 low = glm::min(capsule.low, capsule.high) + glm::min(way, Vector3(0)) - reach;
    Vector3 high = glm::max(capsule.low, capsule.high) + glm::max(way, Vector3(0)) + reach;
    Bounds bounds = Bounds::between(low, high);
    Space::get().visit(bounds, [&](const Solid& solid) {
        if (!stops(solid.collider, mover)) return;
        size_t first = all.size();
        solid.shape->addObstacles(solid.place, bounds, all);
        for (size_t i = first; i < all.size(); ++i) all[i].owner = static_cast<uint32_t>(owners.size());
        owners.push_back(&solid.collider);
    });
}

}

#include "engine/physics/obstacles.h"

#include "engine/physics/RigidBody.h"
#include "engine/physics/Space.h"
#include "engine/scene/Object.h"
#include "engine/scene/layers.h"

namespace tess {

namespace {

bool stops(const Collider& collider, const Object& mover, float lightest) {
    const Object& object = collider.object();
    if (collider.isTrigger() || !layersMeet(object.layer(), mover.layer()) || object.isBelow(mover)) return false;
    Ref<RigidBody> body = collider.body();
    return !body || (body->detectsCollisions() && (body->isKinematic() || body->mass() >= lightest));
}

}

void Obstacles::gather(const Reach& reach, const Object& mover, float lightest) {
    all.clear();
    owners.clear();
    Bounds bounds = Bounds::between(reach.low, reach.high);
    Space::get().visit(bounds, layersMeeting(mover.layer()), [&](const Solid& solid) {
        if (!stops(solid.collider, mover, lightest)) return;
        size_t first = all.size();
        solid.shape->addObstacles(solid.place, bounds, all);
        for (size_t i = first; i < all.size(); ++i) all[i].owner = static_cast<uint32_t>(owners.size());
        owners.push_back(&solid.collider);
    });
}

}

#include "game/world/barriers.h"

#include "engine/physics/Collider.h"
#include "game/core/GameLayer.h"

namespace tess {

namespace {

constexpr LayerMask whoMoves = layerBits(GameLayer::ThisPlayer, GameLayer::Player, GameLayer::Monster, GameLayer::Vehicle);

bool meet(const Bounds& a, const Bounds& b) {
    return glm::all(glm::lessThan(a.min(), b.max())) && glm::all(glm::lessThan(b.min(), a.max()));
}

}

bool isAnybodyIn(const Bounds& place) {
    const auto near = physics::overlapSphere(place.center, glm::length(place.size) / 2, whoMoves);
    return std::ranges::any_of(near, [&](const Ref<Collider>& body) { return meet(body->bounds(), place); });
}

void loosen(Object& part) {
    for (const Ref<Collider>& collider : part.getAllBelow<Collider>()) collider->setTrigger(true);
}

bool settle(Object& part) {
    const auto colliders = part.getAllBelow<Collider>();
    if (std::ranges::any_of(colliders, [](const Ref<Collider>& collider) { return isAnybodyIn(collider->bounds()); }))
        return false;
    for (const Ref<Collider>& collider : colliders) collider->setTrigger(false);
    return true;
}

}

#include "engine/physics/Space.h"

#include "engine/physics/Dynamics.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <bit>

namespace tess {

namespace {

constexpr float looseness = 0.4f;    // a collider moves this far before the tree changes: a running figure does so in 0.1 s

btDbvtVolume volumeOf(const Bounds& bounds) { return btDbvtVolume::FromMM(toBullet(bounds.min()), toBullet(bounds.max())); }

}

bool Solid::isTarget(LayerMask layers) const {
    int layer = collider.object().layer();
    return layers & layerBit(layer) && !collider.contactsOnly && !(collider.isTrigger() && layer == zoneLayer);
}

bool Solid::raisesContacts() const {
    Ref<RigidBody> body = collider.body();
    return !body || body->detectsCollisions();
}

bool Solid::isMobile() const { return moved || collider.body() || collider.movesByItself(); }

Space& Space::get() {
    static Space space;
    return space;
}

Place Space::placeOf(const Collider& collider) {
    const Transform& transform = collider.transform();
    return {glm::mat3_cast(transform.rotation() * collider.shapeRotation()), transform.pointToWorld(collider.shapeCenter())};
}

void Space::add(Collider& collider) {
    collider.solid_ = std::make_unique<Solid>(collider);
    setStale(*collider.solid_);
}

void Space::remove(Collider& collider) {
    Solid& solid = *collider.solid_;
    Dynamics::get().drop(solid);
    if (solid.staleAt >= 0) stale_[solid.staleLayer][solid.staleAt] = nullptr;
    if (solid.leaf) tree_.remove(solid.leaf);
    collider.solid_.reset();
}

void Space::setStale(Solid& solid) {
    const int layer = solid.collider.object().layer();
    if (solid.staleAt >= 0) {
        if (layer == solid.staleLayer) return;
        stale_[solid.staleLayer][solid.staleAt] = nullptr;
    }
    solid.staleLayer = layer;
    solid.staleAt = static_cast<int>(stale_[layer].size());
    stale_[layer].push_back(&solid);
    staleLayers_ |= layerBit(layer);
}

void Space::reform(Solid& solid) {
    Dynamics::get().drop(solid);
    solid.scale = Vector3(NAN);
    solid.shape.reset();
    setStale(solid);
}

void Space::refresh(LayerMask layers) {
    while (const LayerMask waiting = staleLayers_ & layers) {
        const int layer = std::countr_zero(waiting);
        std::vector<Solid*>& stale = stale_[layer];
        for (size_t i = 0; i < stale.size(); ++i) {
            if (!stale[i]) continue;
            stale[i]->staleAt = -1;
            place(*stale[i]);
        }
        stale.clear();
        staleLayers_ &= ~layerBit(layer);
    }
}

void Space::refreshIn(std::span<const Bounds> places, LayerMask layers) {
    auto mayReach = [&](Solid& solid) {
        const Transform& transform = solid.collider.transform();
        if (!solid.shape || transform.scale() != solid.scale) return true;
        const Vector3 center = transform.pointToWorld(solid.collider.shapeCenter()), last = solid.place.position;
        const float reach =
            glm::length(glm::abs(solid.bounds.center - last) + solid.bounds.size * 0.5f);    // however it turns
        solid.moved |= center != last;
        return std::ranges::any_of(places, [&](const Bounds& place) {
            const Vector3 way = glm::max(glm::abs(center - place.center) - place.size * 0.5f, Vector3(0));
            return glm::dot(way, way) <= reach * reach;
        });
    };
    for (LayerMask waiting = staleLayers_ & layers; waiting; waiting &= waiting - 1) {
        std::vector<Solid*>& stale = stale_[std::countr_zero(waiting)];
        size_t left = 0;
        for (size_t i = 0; i < stale.size(); ++i) {
            Solid* solid = stale[i];
            if (!solid) continue;
            const bool isNear = mayReach(*solid);
            solid->staleAt = isNear ? -1 : static_cast<int>(left);
            if (isNear)
                place(*solid);
            else
                stale[left++] = solid;
        }
        stale.resize(left);
    }
}

void Space::place(Solid& solid) {
    Place place = placeOf(solid.collider);
    Vector3 scale = solid.collider.transform().scale();
    if (scale != solid.scale) {
        Dynamics::get().drop(solid);
        solid.scale = scale;
        solid.shape.reset();
        guarded(solid.collider, "shape", [&] { solid.shape = solid.collider.makeShape(scale); });
    } else if (place == solid.place) {
        return;
    }
    solid.moved |= solid.leaf && place != solid.place;
    solid.place = place;
    if (solid.shape) {
        solid.bounds = solid.shape->bounds(place);
        btDbvtVolume volume = volumeOf(solid.bounds);
        if (solid.leaf)
            tree_.update(solid.leaf, volume, looseness);
        else
            solid.leaf = tree_.insert(volume, &solid);
    } else if (solid.leaf) {
        tree_.remove(solid.leaf);
        solid.leaf = nullptr;
    }
    Dynamics::get().place(solid);
}

}

#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Object.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include <array>
#include <memory>
#include <span>
#include <vector>

namespace tess {

// A living collider where it stands.
struct Solid {
    explicit Solid(Collider& collider) : collider(collider) {}

    Collider& collider;
    std::unique_ptr<Shape> shape;    // none when the collider has no form yet
    Place place;
    Vector3 scale{NAN};
    Bounds bounds;
    btDbvtNode* leaf = nullptr;
    int staleLayer = 0, staleAt = -1;              // place in the lists of those that wait for refresh()
    bool moved = false;                            // since it came
    std::unique_ptr<btCollisionObject> scenery;    // stops rigid bodies, when the collider belongs to no body

    bool isTarget(LayerMask layers) const;    // of queries
    bool raisesContacts() const;
    bool isMobile() const;
};

// All living colliders, found by place. New poses are taken over when somebody asks for their layer: the bones of a crowd
// move all the time, and only shots ask for them.
class Space {
public:
    static Space& get();
    static Place placeOf(const Collider& collider);

    void add(Collider& collider);
    void remove(Collider& collider);
    void setStale(Solid& solid);
    void reform(Solid& solid);    // its shape has changed
    void refresh(LayerMask layers = allLayers);
    // Takes over only the new poses that may reach into one of these places.
    void refreshIn(std::span<const Bounds> places, LayerMask layers);

    // Calls visit(solid) for all of these layers whose bounds meet the given ones. Nothing may be moved or removed meanwhile.
    template<class Visit>
    void visit(const Bounds& bounds, LayerMask layers, Visit visit) {
        refresh(layers);
        visitFresh(bounds, layers, visit);
    }
    // Leaves out those that wait for refresh().
    template<class Visit>
    void visitFresh(const Bounds& bounds, LayerMask layers, Visit visit);

    // Calls visit(solid, span) for those whose bounds a ray crosses, the nearer ones first as far as the tree knows.
    // `reach` may shrink meanwhile; solids beyond it are left out.
    template<class Visit>
    void visitRay(Vector3 from, Vector3 direction, float& reach, LayerMask layers, Visit visit);

private:
    void place(Solid& solid);

    btDbvt tree_;
    std::array<std::vector<Solid*>, 32> stale_;    // by layer
    LayerMask staleLayers_ = 0;                    // those whose list isn't empty
    std::vector<std::pair<const btDbvtNode*, float>> path_;
};

// The part of a ray that lies in a box.
struct RaySpan {
    RaySpan(Vector3 from, Vector3 inverseDirection, Vector3 low, Vector3 high, float reach) {
        Vector3 a = (low - from) * inverseDirection, b = (high - from) * inverseDirection;
        Vector3 in = glm::min(a, b), out = glm::max(a, b);
        near = std::max({in.x, in.y, in.z, 0.f});
        far = std::min({out.x, out.y, out.z, reach});
    }
    explicit operator bool() const { return near <= far; }
    float near, far;
};

template<class Visit>
void Space::visitFresh(const Bounds& bounds, LayerMask layers, Visit visit) {
    Vector3 low = bounds.min(), high = bounds.max();
    auto meets = [&](Vector3 otherLow, Vector3 otherHigh) {
        return glm::all(glm::lessThanEqual(otherLow, high)) && glm::all(glm::lessThanEqual(low, otherHigh));
    };
    size_t bottom = path_.size();    // a visitor may ask again
    if (tree_.m_root) path_.emplace_back(tree_.m_root, 0);
    while (path_.size() > bottom) {
        const btDbvtNode* node = path_.back().first;
        path_.pop_back();
        if (!meets(fromBullet(node->volume.Mins()), fromBullet(node->volume.Maxs()))) continue;
        if (node->isinternal()) {
            path_.emplace_back(node->childs[0], 0);
            path_.emplace_back(node->childs[1], 0);
            continue;
        }
        Solid& solid = *static_cast<Solid*>(node->data);
        const bool isWanted = solid.staleAt < 0 && layers & layerBit(solid.collider.object().layer());
        if (isWanted && meets(solid.bounds.min(), solid.bounds.max())) visit(solid);
    }
}

template<class Visit>
void Space::visitRay(Vector3 from, Vector3 direction, float& reach, LayerMask layers, Visit visit) {
    refresh(layers);
    if (!tree_.m_root) return;
    Vector3 inverse = 1.f / glm::mix(direction, Vector3(1e-20f), glm::equal(direction, Vector3(0)));
    auto spanOf = [&](const btDbvtNode* node) {
        return RaySpan(from, inverse, fromBullet(node->volume.Mins()), fromBullet(node->volume.Maxs()), reach);
    };
    size_t bottom = path_.size();
    if (RaySpan span = spanOf(tree_.m_root)) path_.emplace_back(tree_.m_root, span.near);
    while (path_.size() > bottom) {
        auto [node, near] = path_.back();
        path_.pop_back();
        if (near > reach) continue;
        if (node->isleaf()) {
            Solid& solid = *static_cast<Solid*>(node->data);
            const bool isWanted = layers & layerBit(solid.collider.object().layer());
            if (!isWanted) continue;
            if (RaySpan span{from, inverse, solid.bounds.min(), solid.bounds.max(), reach}) visit(solid, span);
            continue;
        }
        RaySpan first = spanOf(node->childs[0]), second = spanOf(node->childs[1]);
        bool swapped = second.near < first.near;    // the nearer one is looked at first, so it goes on top
        for (int i : {swapped ? 0 : 1, swapped ? 1 : 0}) {
            RaySpan& span = i ? second : first;
            if (span) path_.emplace_back(node->childs[i], span.near);
        }
    }
}

}

#pragma once

#include "engine/physics/Collider.h"
#include "engine/physics/CollisionMesh.h"

namespace tess {

// Takes the form of a mesh: of its triangles, which are solid from their front side, or of their convex hull. Moving
// bodies need the hull.
class MeshCollider : public Collider {
    COMPONENT(MeshCollider, Collider)

public:
    const Asset<CollisionMesh>& shape() const { return shape_; }
    bool isConvex() const { return convex_; }
    void setShape(Asset<CollisionMesh> shape);
    void setConvex(bool convex);

protected:
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;

private:
    Asset<CollisionMesh> shape_;
    bool convex_ = false;
};

}

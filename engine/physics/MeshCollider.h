#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/CollisionMesh.h"

namespace tess {

// Takes the form of a mesh: of its triangles, which are solid from their front side, or of their convex hull. Moving
// bodies need the hull. A collision mesh that is stored under the path of the mesh saves the time to make one.
class MeshCollider : public Collider {
    COMPONENT(MeshCollider, Collider)

public:
    const Asset<Mesh>& mesh() const { return mesh_; }
    bool isConvex() const { return convex_; }
    void setMesh(Asset<Mesh> mesh);    // also the same one again, after it has changed
    void setConvex(bool convex);

protected:
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;

private:
    Asset<Mesh> mesh_;
    mutable Asset<CollisionMesh> form_;
    bool convex_ = false;
};

}

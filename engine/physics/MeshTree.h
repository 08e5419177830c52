#pragma once

#include "engine/physics/CollisionMesh.h"
#include "engine/physics/bullet.h"

namespace tess {

struct CollisionMesh::Tree {
    btTriangleIndexVertexArray triangles;
    btOptimizedBvh boxes;
    std::unique_ptr<btBvhTriangleMeshShape> shape;    // none for an empty mesh
};

}

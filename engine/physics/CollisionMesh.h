#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Type.h"
#include "engine/base/maths.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace tess {

// Triangles for a mesh collider, with the tree that finds them. They are solid from their front side. Making the tree of
// a large mesh takes a while, so it can be stored.
class CollisionMesh : public Resource {
    RECORD(CollisionMesh, Resource)

public:
    // Triangles without an area are left out.
    CollisionMesh(std::vector<Vector3> points, std::span<const uint32_t> corners);
    explicit CollisionMesh(std::span<const uint8_t> stored);    // throws when it is damaged
    ~CollisionMesh() override;
    std::vector<uint8_t> store() const;

    const std::vector<Vector3>& points() const { return points_; }
    const std::vector<uint32_t>& corners() const { return corners_; }    // three for each triangle
    Bounds bounds() const { return bounds_; }
    bool empty() const { return corners_.empty(); }

    struct Tree;
    const Tree& tree() const { return *tree_; }

private:
    std::vector<Vector3> points_;
    std::vector<uint32_t> corners_;
    Bounds bounds_;
    std::unique_ptr<Tree> tree_;
};

}

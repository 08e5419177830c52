#pragma once

#include "engine/graphics/Mesh.h"

#include <optional>
#include <unordered_map>

namespace tess {

// The light on the floors of a mesh of cubes. Models that stand there are drawn with it.
class FloorLight {
public:
    explicit FloorLight(const Mesh& cubes);
    std::optional<Vector3> below(Vector3 point) const;    // both in the mesh's space; looks some metres down

private:
    struct Floor {
        float height;
        Vector3 light;
    };
    static uint64_t columnOf(Vector3 point);
    std::unordered_map<uint64_t, std::vector<Floor>> columns_;
    Vector3 edge_{0};    // offset of the cubes' edges, between 0 and 1
};

// The light on the floor at a place in the world: white under the open sky and outside of cube worlds.
Vector3 lightOnFloor(Vector3 place);

}

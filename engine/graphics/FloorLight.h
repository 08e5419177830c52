#pragma once

#include "engine/graphics/Mesh.h"

#include <optional>
#include <unordered_map>

namespace tess {

// The light on the floors of a mesh of cubes, for those who stand on them.
class FloorLight {
public:
    explicit FloorLight(const Mesh& cubes);
    std::optional<Vector3> below(Vector3 point) const;    // both in the space of the mesh; at most some metres down

private:
    struct Floor {
        float height;
        Vector3 light;
    };
    static uint64_t columnOf(Vector3 point);
    std::unordered_map<uint64_t, std::vector<Floor>> columns_;
    Vector3 edge_{0};    // where cubes begin, between 0 and 1
};

// At a place in the world: white under the open sky and where there are no cubes.
Vector3 lightOnFloor(Vector3 place);

}

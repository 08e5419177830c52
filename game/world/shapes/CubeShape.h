#pragma once

#include "engine/base/maths.h"

#include <array>
#include <cstdint>
#include <vector>

namespace tess {

struct ShapePart {
    std::vector<Vector3> points, normals;    // relative to the middle of the cube
    std::vector<Vector2> uvs;                // relative to the upper left corner of the tile, as shares of the atlas
    std::vector<uint32_t> triangles;
};

// The shape of a cube. Its faces are grouped by the side of the cube in which they lie, since a neighbour can hide that
// side. The last group has the faces inside the cube.
struct CubeShape {
    static constexpr int count = 48;
    static constexpr int inner = 6;

    std::array<ShapePart, 7> parts;
    std::array<bool, 6> likeNeighbourHides{};    // true when a neighbour of the same shape hides that side

    // Finds the shape for a cube's data byte. The byte 0 and unknown numbers mean the whole cube. From 4 on, each solid has
    // four numbers, for rotations by 0, 90, 270 and 180 degrees.
    static const CubeShape& of(int data);
};

}

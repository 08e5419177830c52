#pragma once

#include "engine/base/maths.h"

#include <array>
#include <cstdint>
#include <vector>

namespace tess {

struct ShapePart {
    std::vector<Vector3> points, normals;    // from the middle of the cube
    std::vector<Vector2> uvs;                // from the upper left corner of the tile, in parts of the atlas
    std::vector<uint32_t> triangles;
};

// The form of a cube. Its faces are sorted by the side of the cube they lie in, since a neighbour may hide those; the last
// part is what lies further in.
struct CubeShape {
    static constexpr int count = 48;
    static constexpr int inner = 6;

    std::array<ShapePart, 7> parts;
    std::array<bool, 6> likeNeighbourHides{};    // a neighbour of the same shape on that side

    // By the data byte of a cube: 0 is the whole cube, and so is a number that names no shape. From 4 on each solid stands
    // four times, turned by 0, 90, 270 and 180 degrees.
    static const CubeShape& of(int data);
};

}

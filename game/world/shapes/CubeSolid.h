#pragma once

#include "engine/base/maths.h"

#include <array>
#include <cstdint>
#include <vector>

namespace tess {

// The faces of a shape, relative to the middle of a cube with sides of length 1. The texture coordinates u and v begin at
// the tile's upper left corner. They are shares of the atlas, and a tile has the width 0.125.
struct SolidPart {
    struct Corner {
        float x, y, z, u, v;
    };
    std::vector<Corner> corners;
    std::vector<uint8_t> triangles = {};    // empty: every four corners form a rectangle, or all three a triangle
};

struct CubeSolid {
    // For the sides +y −y +z −z +x −x: true when a neighbour of the same shape hides the faces in that side.
    std::array<bool, 6> likeNeighbourHides;
    Vector3 slant{0};                  // normal of a slanted face, unless its corners define it
    bool capStays = false;             // the texture of the top and bottom doesn't turn with the shape
    std::array<SolidPart, 7> parts;    // faces in the six sides, and inside the cube
};

// The solids, in the order of the shapes. The first four are used as they are, and the others also rotated.
const std::vector<CubeSolid>& solids();

}

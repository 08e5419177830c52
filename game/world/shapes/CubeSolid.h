#pragma once

#include "engine/base/maths.h"

#include <array>
#include <cstdint>
#include <vector>

namespace tess {

// The faces of a shape as they are written down, from the middle of a cube whose sides are 1 long. Their texture is a piece
// of a tile: u and v count from its upper left corner in parts of the atlas, where a tile is 0.125 wide.
struct SolidPart {
    struct Corner {
        float x, y, z, u, v;
    };
    std::vector<Corner> corners;
    std::vector<uint8_t> triangles = {};    // empty: each four corners are a rectangle, or all three a triangle
};

struct CubeSolid {
    // For the sides +y −y +z −z +x −x: whether a neighbour of the same shape there hides what lies in that side.
    std::array<bool, 6> likeNeighbourHides;
    Vector3 slant{0};                  // the normal of a slanted face, where it is not taken from its corners
    bool capStays = false;             // the texture of the whole top or bottom does not turn with the shape
    std::array<SolidPart, 7> parts;    // the faces in those six sides, and those further in
};

// One for each shape, the first four as they are, the others to be turned.
const std::vector<CubeSolid>& solids();

}

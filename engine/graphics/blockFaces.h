#pragma once

#include "engine/graphics/MeshOnCard.h"

namespace tess {

// A flat, four-cornered piece of a surface that shows one tile.
struct BlockFace {
    std::array<CardVertex, 4> corners;    // clockwise as seen from the front
};

// True for two lights, of 255, whose difference players don't notice.
bool looksAlike(Vector4 a, Vector4 b);

// Joins neighbours on one plane where the tile repeats and the light changes evenly. A world of cubes looks the same with a
// fraction of its faces.
std::vector<BlockFace> joinFaces(std::vector<BlockFace> faces);

}

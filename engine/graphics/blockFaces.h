#pragma once

#include "engine/graphics/MeshOnCard.h"

namespace tess {

// A flat four-cornered piece of a surface that shows one tile.
struct BlockFace {
    std::array<CardVertex, 4> corners;    // around it, clockwise as seen from the front
};

// Joins neighbours on one plane that look alike: the tile goes on and the light runs through. A world of cubes becomes a
// fraction of its faces and looks the same.
std::vector<BlockFace> joinFaces(std::vector<BlockFace> faces);

}

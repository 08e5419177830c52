#pragma once

#include "engine/graphics/MeshOnCard.h"

namespace tess::builder {

// Draws each plane of a map with as few triangles as its outline and its light need. Neighbours are joined where the tile
// repeats. `triangles` has three corners for each triangle.
MeshArrays joinTriangles(std::span<const CardVertex> triangles);

}

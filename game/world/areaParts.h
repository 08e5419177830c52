#pragma once

#include "engine/graphics/Mesh.h"
#include "game/world/Cell.h"

#include <array>

namespace tess {

// The layers of a sliding door. The one at the end into which it withdraws never moves; when the door opens, the others gather
// there behind a front.
struct SlidingLayers {
    int axis = 1;        // 0 x, 1 y, 2 z
    int towards = 1;     // 1 or −1: the end of the axis into which they withdraw
    float travel = 0;    // cubes

    float placeOf(int layer, float stillLayer, float opening) const;    // along the axis; opening is 0 to 1
};

// A box that stands around its own zero, one tile of its texture on each cube. With tiles of an atlas, one for each side.
MeshArrays boxOfCubes(Vector3 size, const std::array<uint8_t, 6>* tiles = nullptr);

}

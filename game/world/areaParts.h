#pragma once

#include "engine/graphics/Mesh.h"
#include "game/world/Cell.h"

#include <array>

namespace tess {

// The layers of a sliding door. The layer at the end to which the door opens never moves. When the door opens, the other
// layers gather there.
struct SlidingLayers {
    int axis = 1;        // 0 x, 1 y, 2 z
    int towards = 1;     // 1 or −1: the direction in which the layers withdraw
    float travel = 0;    // way of the layers in cubes

    float placeOf(int layer, float stillLayer, float opening) const;    // position on the axis; `opening` is 0 to 1
};

// A box with its centre at zero, and one tile of the texture on each cube. `tiles` has the atlas tile of each side.
MeshArrays boxOfCubes(Vector3 size, const std::array<uint8_t, 6>* tiles = nullptr);

}

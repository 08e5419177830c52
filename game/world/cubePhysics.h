#pragma once

#include "game/world/CubeWorld.h"
#include "game/world/PhysData.h"

#include <span>

namespace tess {

// The matter of a map item's cell if there is no cube.
struct ItemPhys {
    Cell cell;
    CubePhys phys;
};

// Finds the water, ice, ladders, lifts and lava of a world. Water flows down through air.
Asset<PhysData> bakePhysics(const CubeWorld& world, std::span<const ItemPhys> items);

}

#pragma once

#include "game/world/CubeWorld.h"
#include "game/world/PhysData.h"

#include <span>

namespace tess {

// What a map item makes of the cell it stands on, where there is nothing else.
struct ItemPhys {
    Cell cell;
    CubePhys phys;
};

// What players notice of a world besides its walls. Water falls down through air.
Asset<PhysData> bakePhysics(const CubeWorld& world, std::span<const ItemPhys> items);

}

#pragma once

#include "game/world/CubeWorld.h"
#include "game/world/PhysData.h"

namespace tess {

// A map item gives its kind of matter to the cell it stands on, where nothing else is.
void layItem(CubeWorld& world, Cell cell, CubePhys phys);

// Water fills the air below it.
void letWaterFall(CubeWorld& world);

// What players notice of a world besides its walls.
Asset<PhysData> bakePhysics(const CubeWorld& world);

}

#include "game/world/cubePhysics.h"

#include "engine/base/Log.h"

namespace tess {

void layItem(CubeWorld& world, Cell cell, CubePhys phys) {
    if (world.IsInWorld(cell) && world.physAt(cell) == CubePhys::air) world.physAt(cell) = phys;
}

void letWaterFall(CubeWorld& world) {
    for (int x = 0; x < world.sizeX; ++x) {
        for (int z = 0; z < world.sizeZ; ++z) {
            bool falls = false;
            for (int y = world.sizeY - 1; y >= 0; --y) {
                CubePhys& phys = world.physAt({x, y, z});
                if (phys == CubePhys::air && falls) phys = CubePhys::water;
                falls = phys == CubePhys::water;
            }
        }
    }
}

Asset<PhysData> bakePhysics(const CubeWorld& world) {
    auto baked = make<PhysData>();
    int count = 0;
    const CubePhys* phys = world.phys.data();
    for (int y = 0; y < world.sizeY; ++y) {
        for (int z = 0; z < world.sizeZ; ++z) {
            for (int x = 0; x < world.sizeX; ++x, ++phys) {
                if (*phys == CubePhys::air || *phys == CubePhys::solid) continue;
                baked->set({x, y, z}, *phys);
                ++count;
            }
        }
    }
    logInfo("Phys:" + std::to_string(count));
    return baked;
}

}

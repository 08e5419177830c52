#include "game/world/cubePhysics.h"

#include "engine/base/Log.h"

namespace tess {

Asset<PhysData> bakePhysics(const CubeWorld& world, std::span<const ItemPhys> items) {
    auto baked = make<PhysData>();
    int count = 0;
    auto lay = [&](Cell cell, CubePhys phys) {
        baked->set(cell, phys);
        ++count;
    };
    auto cubeAt = [&](Cell cell) { return (*world.kinds)[world.grid.get(cell.x, cell.y, cell.z)].phys; };
    for (int x = 0; x < world.sizeX; ++x) {
        for (int z = 0; z < world.sizeZ; ++z) {
            bool falls = false;
            for (int y = world.sizeY - 1; y >= 0; --y) {
                CubePhys phys = cubeAt({x, y, z});
                if (phys == CubePhys::air && falls) phys = CubePhys::water;
                falls = phys == CubePhys::water;
                if (phys > CubePhys::solid) lay({x, y, z}, phys);
            }
        }
    }
    for (const ItemPhys& item : items) {
        if (item.phys <= CubePhys::solid || !world.IsInWorld(item.cell)) continue;
        if (cubeAt(item.cell) == CubePhys::air && baked->get(item.cell) == CubePhys::air) lay(item.cell, item.phys);
    }
    logInfo("Phys:" + std::to_string(count));
    return baked;
}

}

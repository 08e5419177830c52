#pragma once

#include "game/world/CellSet.h"
#include "game/world/CubeGrid.h"
#include "game/world/CubeKinds.h"
#include "game/world/sparseData.h"

#include <memory>

namespace tess {

// The cubes of a map and the light among them, apart from any scene.
struct CubeWorld {
    CubeWorld() = default;
    CubeWorld(int sizeX, int sizeY, int sizeZ) : sizeX(sizeX), sizeY(sizeY), sizeZ(sizeZ), grid(sizeX, sizeY, sizeZ) {}

    int sizeX = 0, sizeY = 0, sizeZ = 0;
    CubeGrid grid;
    std::shared_ptr<const CubeKinds> kinds;    // what its cube types mean
    LightData sunLight, lightR, lightG, lightB;

    bool IsInWorld(int x, int y, int z) const {
        return unsigned(x) < unsigned(sizeX) && unsigned(y) < unsigned(sizeY) && unsigned(z) < unsigned(sizeZ);
    }
    bool IsInWorld(Cell cell) const { return IsInWorld(cell.x, cell.y, cell.z); }
};

// The cells of a world by how they look.
struct CubeSets {
    explicit CubeSets(const CubeWorld& world);

    CellSet whole;       // solid cubes that fill their cell: no light comes through
    CellSet open;        // all others
    CellSet detailed;    // those of them in which something is drawn
};

}

#pragma once

#include "game/world/CellSet.h"
#include "game/world/CubeGrid.h"
#include "game/world/CubeKinds.h"
#include "game/world/sparseData.h"

#include <memory>

namespace tess {

// The cubes and the light of a map, independent of scenes.
struct CubeWorld {
    CubeWorld() = default;
    CubeWorld(int sizeX, int sizeY, int sizeZ) : sizeX(sizeX), sizeY(sizeY), sizeZ(sizeZ), grid(sizeX, sizeY, sizeZ) {}

    int sizeX = 0, sizeY = 0, sizeZ = 0;
    CubeGrid grid;
    std::shared_ptr<const CubeKinds> kinds;    // meaning of the cube types
    LightData sunLight, lightR, lightG, lightB;

    bool IsInWorld(int x, int y, int z) const {
        return unsigned(x) < unsigned(sizeX) && unsigned(y) < unsigned(sizeY) && unsigned(z) < unsigned(sizeZ);
    }
    bool IsInWorld(Cell cell) const { return IsInWorld(cell.x, cell.y, cell.z); }
};

// The cells of a world, sorted by their looks.
struct CubeSets {
    explicit CubeSets(const CubeWorld& world);

    CellSet whole;       // solid cubes that fill their cell and block light
    CellSet open;        // all other cells
    CellSet detailed;    // open cells with visible content
};

}

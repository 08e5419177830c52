#pragma once

#include "game/world/CellSet.h"
#include "game/world/CubeGrid.h"
#include "game/world/CubeKinds.h"
#include "game/world/sparseData.h"

#include <memory>

namespace tess {

struct MapFile;

// The cubes of a map and the light among them, apart from any scene.
struct CubeWorld {
    CubeWorld() = default;
    CubeWorld(MapFile&& map, std::shared_ptr<const CubeKinds> kinds);

    int sizeX = 0, sizeY = 0, sizeZ = 0;
    CubeGrid grid;
    std::vector<CubePhys> phys;    // of each cell; x runs fastest, then z, then y
    std::shared_ptr<const CubeKinds> kinds;
    LightData sunLight, lightR, lightG, lightB;

    bool IsInWorld(int x, int y, int z) const {
        return unsigned(x) < unsigned(sizeX) && unsigned(y) < unsigned(sizeY) && unsigned(z) < unsigned(sizeZ);
    }
    bool IsInWorld(Cell cell) const { return IsInWorld(cell.x, cell.y, cell.z); }
    CubePhys& physAt(Cell cell) { return phys.at((size_t(cell.y) * sizeZ + cell.z) * sizeX + cell.x); }
};

// The cells of a world by how they look.
struct CubeSets {
    explicit CubeSets(const CubeWorld& world);

    CellSet whole;       // solid cubes that fill their cell: no light comes through
    CellSet open;        // all others
    CellSet detailed;    // those of them in which something is drawn
};

}

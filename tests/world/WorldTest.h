#pragma once

#include "game/world/MapFile.h"
#include "game/world/lighting.h"

#include <gtest/gtest.h>

namespace tess {

// A block kit in which the cube types 155 + n stand for the items n.
inline std::shared_ptr<const CubeKinds> testKit() {
    List<BlockType> types(512);
    types[1].itemId = -1;    // the one with three tiles
    for (int type = 64; type < 75; ++type) types[type].atlas = 1;
    types[129].atlas = -2;
    types[130].atlas = 2;
    for (int item = 0; item < 60; ++item) types[155 + item] = {1, item, 0};
    return std::make_shared<const CubeKinds>(types);
}

inline MapFile emptyMap(int sizeX, int sizeY, int sizeZ) {
    MapFile map;
    map.world = CubeWorld(sizeX, sizeY, sizeZ);
    return map;
}

inline CubeWorld worldOf(MapFile map) { return readMap(writeMap(map), testKit()).world; }

}

#pragma once

#include "game/world/MapFile.h"

namespace tess {

// What becomes of a cell when a map is read, by the cube type that stands in the file.
struct CellRule {
    int becomes = 0;    // the cube type from then on
    int item = -1;      // that is placed there
    CubePhys phys = CubePhys::air;
    bool isKnown = true;

    bool clears() const { return becomes == 0; }
};
using CellRules = std::vector<CellRule>;

// Finds the items and the physical kinds of all cells. Throws when a type is unknown.
void applyRules(MapFile& map, const CellRules& rules);

MapFile readImageMap(ByteView bytes, const CubeKinds& kinds);    // a PNG file
MapFile readPixelMap(ByteView pixels, const CubeKinds& kinds);

}

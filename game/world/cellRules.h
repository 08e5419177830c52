#pragma once

#include "game/world/MapFile.h"

namespace tess {

// The replacement of a cube type while a map is read.
struct CellRule {
    int becomes = 0;    // the new cube type
    int item = -1;      // the item that is placed there
    bool isKnown = true;
};
using CellRules = std::vector<CellRule>;

// Replaces the cubes and collects the items. Throws for an unknown cube type.
void applyRules(MapFile& map, const CellRules& rules);

MapFile readImageMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds);    // a PNG file
MapFile readPixelMap(ByteView pixels, std::shared_ptr<const CubeKinds> kinds);

}

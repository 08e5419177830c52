#pragma once

#include "game/world/MapFile.h"

namespace tess {

// The replacement of a cell while a map is read, by the cube type in the file.
struct CellRule {
    int becomes = 0;    // the cube type from then on
    int item = -1;      // that is placed there
    bool isKnown = true;
};
using CellRules = std::vector<CellRule>;

// Changes the cubes and finds the items. Throws when a type is unknown.
void applyRules(MapFile& map, const CellRules& rules);

MapFile readImageMap(ByteView bytes, std::shared_ptr<const CubeKinds> kinds);    // a PNG file
MapFile readPixelMap(ByteView pixels, std::shared_ptr<const CubeKinds> kinds);

}

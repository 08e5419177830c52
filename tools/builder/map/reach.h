#pragma once

#include "game/world/PhysData.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

class Source;

// Checks that an avatar can leave every place that it can reach, and that no jumps lead to the rim of the world. Also checks
// the room at spawn places and beside lockers and vehicles. Throws Mistake.
void checkReach(Source& source, const MapPlan& plan, const Element& map, const PhysData& matter);

}

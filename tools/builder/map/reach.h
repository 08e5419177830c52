#pragma once

#include "game/world/PhysData.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

class Source;

// Stops at a map on which somebody is caught for good or gets over the rim of the world, and at a place to begin, a locker or a
// seat from which nobody gets away. Throws Mistake.
void checkReach(Source& source, const MapPlan& plan, const Element& map, const PhysData& matter);

}

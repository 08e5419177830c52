#pragma once

#include "engine/navigation/NavigationMap.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

// Whether two cubes of this shape in a row, the second on that side of the first, leave a hole between them: the first one's
// face goes where the second one's does not reach.
bool leavesHole(int shape, int side);

// Check the needs of every map and those of its game types. Throw Mistake.
void checkCubes(const MapPlan& plan, const Element& map);
void checkThings(const MapPlan& plan, const Element& map);
void checkWays(const MapPlan& plan, const NavigationMap& ways);

}

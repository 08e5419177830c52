/*
 * Describes no fields, as the hub consists of abstract calls.
 */
#include "game/world/MapHub.h"

namespace tess {

void MapHub::describe(Describe<MapHub>&) {}

}

#pragma once

#include "engine/navigation/bake.h"
#include "tools/builder/Recipe.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

// The navigation links of a thing, also those of the templates it is made of.
std::vector<GroundPlan::Link> linksOf(Source& source, const MapPlan::Thing& thing);

}

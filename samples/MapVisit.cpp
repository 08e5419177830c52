#include "samples/MapVisit.h"

#include "engine/scene/World.h"

#include <algorithm>

namespace tess::samples {

void MapVisit::describe(Describe<MapVisit>& visit) { visit.field("map", &MapVisit::map); }

void MapVisit::start() {
    std::string file = map;
    std::transform(file.begin(), file.end(), file.begin(), [](unsigned char letter) { return std::tolower(letter); });
    bundle_ = Bundle::open(assetFolder() + "/" + file + ".bundle");
    world().add(map);
}

}

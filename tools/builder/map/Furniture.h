#pragma once

#include "tools/builder/map/Spaces.h"

#include <string>
#include <vector>

namespace tess::builder {

class Source;

// The things of a map that matter to ways. Doors with leaves and gates count as open.
struct Furniture {
    Furniture(Source& source, const MapPlan& plan);

    std::vector<Spaces::Box> boxes;

    // An action area: a door or a force field, which may be shut, or a lift.
    struct Mechanism {
        Spaces::Shaft cells;
        bool isLift;
        std::vector<Cell> switches;    // the cells of its triggers
    };
    std::vector<Mechanism> mechanisms;

    // The possible places of an avatar at a spawn place, or after it has left a locker or a vehicle.
    struct Arrival {
        const MapPlan::Thing* thing;
        std::vector<Vector3> places;
    };
    std::vector<Arrival> starts, wayOuts;
    std::vector<Vector3> exits;    // of the battle
};

}

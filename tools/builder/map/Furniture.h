#pragma once

#include "tools/builder/map/Spaces.h"

#include <string>
#include <vector>

namespace tess::builder {

class Source;

// What a map has besides cubes, as far as it changes somebody's way. Doors with leaves and gates are left out, since somebody
// opens them.
struct Furniture {
    Furniture(Source& source, const MapPlan& plan);

    std::vector<Spaces::Box> boxes;

    // What wires switch: a door or a field, which is in the way at times, or a lift.
    struct Mechanism {
        Spaces::Shaft cells;
        bool isLift;
        std::vector<Cell> switches;    // the cells of its triggers
    };
    std::vector<Mechanism> mechanisms;

    // Somebody stands in one of these places when a life begins, or when he gets out of a locker or a vehicle.
    struct Arrival {
        const MapPlan::Thing* thing;
        std::vector<Vector3> places;
    };
    std::vector<Arrival> starts, wayOuts;
    std::vector<Vector3> exits;    // of the battle
};

}

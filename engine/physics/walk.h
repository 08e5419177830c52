#pragma once

#include "engine/physics/sweep.h"

#include <vector>

namespace tess {

struct Gait {
    float stepHeight = 0.55f;    // metres that a character walks up and down without a jump
    float steepest = 0.5f;       // upward part of the normal of the steepest ground: 60 degrees
};

struct Walk {
    Vector3 way{0};        // how far it came
    bool sides = false;    // something stopped it on the way sideways
    bool below = false;    // the character stands
    struct Contact {
        uint32_t owner;
        Vector3 normal;    // from there to the character
    };
    std::vector<Contact> touched;    // each owner once
};

// Moves an upright capsule among obstacles: it slides along walls, walks over steps and slopes at its full speed and stays
// on the ground where that goes down. `standing` is the `below` of its last move.
Walk walk(const Capsule& capsule, Vector3 way, bool standing, const Gait& gait, std::span<const Obstacle> obstacles);

}

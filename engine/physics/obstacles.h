#pragma once

#include "engine/physics/sweep.h"

#include <vector>

namespace tess {

class Collider;

// What can stop a collider that moves by itself.
struct Obstacles {
    // Around the way of a capsule, and by `around` beyond it.
    void gather(const Capsule& capsule, Vector3 way, float around, const Collider& mover);

    std::vector<Obstacle> all;
    std::vector<Collider*> owners;    // by Obstacle::owner
};

}

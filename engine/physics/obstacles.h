#pragma once

#include "engine/physics/sweep.h"

#include <vector>

namespace tess {

class Collider;
class Object;

// The colliders that can stop a character.
struct Obstacles {
    // Parts of the mover are left out, and so are bodies that forces move when they are lighter than this.
    void gather(const Reach& reach, const Object& mover, float lightest);

    std::vector<Obstacle> all;
    std::vector<Collider*> owners;    // by Obstacle::owner
};

}

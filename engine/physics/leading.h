#pragma once

#include "engine/base/maths.h"

namespace tess {

class RigidBody;

// Pushes the copy of a body that another client simulates, so that it is in the told pose a quarter of a second from now. A copy
// that is moved there instead would stutter. `share`: how much of the push happens at once.
void lead(RigidBody& copy, Vector3 place, Quaternion rotation, Vector3 velocity, Vector3 spin, float share = 1);

}

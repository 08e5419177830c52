#pragma once

#include "engine/base/maths.h"

// The ground and the walls around copies of avatars, which move without a CharacterController of their own.
namespace tess::footing {

// Whether there is something to stand on close below these feet.
bool stand(Vector3 feet);

// The displacement of an avatar that wants to go `way`: it slides along walls, and stays on the ground unless it flies.
// `grounded` tells whether it stood before, and then whether it stands afterwards.
Vector3 step(Vector3 feet, Vector3 way, bool& grounded);

}

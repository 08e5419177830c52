#pragma once

#include "engine/base/maths.h"

#include <optional>

// The ground and the walls around copies of avatars, which move without a CharacterController of their own.
namespace tess::footing {

// The ground below these feet, or up to a step above them.
std::optional<Vector3> groundBelow(Vector3 feet, float depth);

// The displacement of an avatar that wants to go `way`: it slides along walls, and stays on the ground unless it flies.
// `grounded` tells whether it stood before, and then whether it stands afterwards.
Vector3 step(Vector3 feet, Vector3 way, bool& grounded);

}

#pragma once

#include "engine/base/maths.h"

namespace tess {

// Objects below this height have fallen out of the world.
inline constexpr float bottomOfTheWorld = -100;

// No avatar is below this height. Copies whose place is unknown are hidden there.
inline constexpr float hiddenBelow = -1000;

// False for places outside of the map and for invalid numbers, since other members may send any place.
bool isOnMap(Vector3 place);

}

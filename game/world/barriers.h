#pragma once

#include "engine/scene/Object.h"

namespace tess {

// Whether an avatar, a monster or a vehicle is in this part of the world.
bool isAnybodyIn(const Bounds& place);

// Moving parts of a map neither hold nor crush anybody. A loose part stops nobody, though shots and the use key still meet
// it. settle() makes the part solid again once nobody stands in it.
void loosen(Object& part);
bool settle(Object& part);    // false while somebody is in the way

}

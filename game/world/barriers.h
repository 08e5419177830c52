#pragma once

#include "engine/scene/Object.h"

namespace tess {

// True if an avatar, a monster or a vehicle is in this part of the world.
bool isAnybodyIn(const Bounds& place);

// Moving parts of a map mustn't trap anybody. A loose part lets bodies through, but shots and the use key still hit it.
// settle() makes the part solid again when nobody is in it.
void loosen(Object& part);
bool settle(Object& part);    // false while somebody is in the part

}

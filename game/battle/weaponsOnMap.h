#pragma once

#include "engine/base/maths.h"
#include "game/rules/HideConfigObject.h"

#include <vector>

namespace tess {

Vector3 takeAny(std::vector<Vector3>& places);

// Creates a random set of these weapons, for the whole room. Each one takes a place from the list.
void layOutWeapons(const List<HideConfigObject::WeaponConfig>& rows, std::vector<Vector3>& places);

}

#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The first places of the quick inventory are for weapons: one for close quarters, then two for guns.

// Puts a weapon into a free place of its kind. Returns the place, −1 when there is none.
int putIntoFreePlace(List<FastInventar>& places, const FastInventar& weapon);
int placeOfBestGun(const List<FastInventar>& places);    // −1 when there is no gun
void carryNewWeapon(int weapon);                         // into the player's own quick inventory, if a place is free there

}

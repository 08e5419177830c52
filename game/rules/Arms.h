#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"
#include "game/rules/ItemUses.h"

#include <map>
#include <set>

namespace tess {

// The weapons, rounds and items that an avatar carries in its present life, and the items that it has used up.
struct Arms {
    List<FastInventar> _inventory = List<FastInventar>(10);    // the quick inventory
    int chosenFastInventar = -1;                               // the slot of the weapon that was chosen last; -1: none
    List<int> bullets, clips;                                  // rounds by weapon: in reserve, in the gun
    int cardRounds = 0;                                        // rounds that cards have added to each reserve
    std::map<int, int> _weaponPickup;                          // weapons that it got in this life, with their skins
    ItemUses itemUses;
    std::set<int> usedSpec;    // special items used in this life
    int thrownByCards = 0;     // things in this life, as other clients count them
};

}

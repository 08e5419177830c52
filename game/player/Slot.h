#pragma once

#include "game/catalogue/CardsParamObj.h"

#include <vector>

namespace tess {

// The abilities that a worn card gives its avatar.
struct Slot {
    std::vector<const CardsParamObj::Effects*> activeEffects, autoEffects;    // point into the card's record
    int number = 0;                                                           // among the avatar's slots
    bool blockAtAir = false;
    float cooldown = 0, timer = 0;    // seconds
    int steps = 0;                    // upgrades that the card has at most
    int levelCard = 0;
};

}

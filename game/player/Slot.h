#pragma once

#include "game/catalogue/CardsParamObj.h"

#include <vector>

namespace tess {

// What a worn card lets its avatar do.
struct Slot {
    std::vector<const CardsParamObj::Effects*> activeEffects,
        autoEffects;    // of the card's record, known by their identity
    bool blockAtAir = false;
    float cooldown = 0, timer = 0;    // seconds
    int steps = 0;                    // levels that the card can rise
    int levelCard = 0;
};

}

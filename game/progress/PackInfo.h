#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// Several things that are sold together for the platform's money.
struct PackInfo {
    static constexpr int ofItsFirst = 0;    // worth buying until the player owns its first thing
    static constexpr int single = 2;        // sells one thing that has no other price
    static constexpr int starter = 128;     // for new players

    int id = 0;
    int type = 0;
    int price = 0;
    std::string icon;
    List<int> cnt;               // number of pieces of each thing
    List<FastInventar> items;    // for money, Num is the amount
};

}

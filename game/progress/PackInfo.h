#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// Several things that are sold together for the platform's money.
struct PackInfo {
    static constexpr int ofItsFirst = 0;    // worth buying until one has what it names first
    static constexpr int single = 2;        // the only way to buy one thing
    static constexpr int starter = 128;     // for new players

    int id = 0;
    int type = 0;
    int price = 0;
    std::string icon;
    List<int> cnt;               // of each thing
    List<FastInventar> items;    // of money the number is the amount
};

}

#pragma once

#include "services/gameserver/Catalogue.h"

#include <functional>
#include <string>
#include <vector>

namespace tess {

// What was in a chest: a character, else money and cards of the first level.
struct ChestContent {
    int64_t money = 0;
    int rarity = 0;
    int64_t character = -1;
    std::vector<int64_t> cards;
};

ChestContent rollChest(const Catalogue& catalogue, const Json& chest, const std::function<bool(int64_t)>& ownsCharacter);

}

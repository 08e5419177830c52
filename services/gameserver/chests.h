#pragma once

#include "services/gameserver/Catalogue.h"

#include <functional>
#include <string>
#include <vector>

namespace tess {

// The content of a chest: either a character, or money and cards of the first level.
struct ChestContent {
    int64_t money = 0;
    int rarity = 0;
    int64_t character = -1;
    std::vector<int64_t> cards;
};

class Account;

// Moves the account past the next rewards of the glory track as long as they are characters that the player owns.
void passOwnCharacters(Account& account, const Catalogue& catalogue);

ChestContent rollChest(const Catalogue& catalogue, const Json& chest, const std::function<bool(int64_t)>& ownsCharacter);

}

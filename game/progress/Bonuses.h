#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

#include <string_view>
#include <utility>

namespace tess {

// A thing or a kind of money that a reward contains.
struct BonusDesc {
    int type = 0;    // 1 a weapon, 0 an item, −1 money, −2 gold
    int id = 0;      // for money and gold: the number of the entry in the list
    bool operator==(const BonusDesc&) const = default;
};
using Bonuses = List<std::pair<BonusDesc, int>>;    // each with its count, in the order of the text

FastInventar thingOf(const BonusDesc& reward);    // InventarType::none for money

// Reads "w7;1;i5;3;$;50" as a weapon, three items and 50 coins. Throws for malformed texts; a code without count is ignored.
Bonuses parseBonuses(std::string_view text);

}

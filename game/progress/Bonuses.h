#pragma once

#include <compare>
#include <map>
#include <string_view>

namespace tess {

// What a reward gives.
struct BonusDesc {
    int type = 0;    // 1 a weapon, 0 an item, −1 money, −2 gold
    int id = 0;      // of money and gold: their place in the list
    auto operator<=>(const BonusDesc&) const = default;
};
using Bonuses = std::map<BonusDesc, int>;    // with counts

// "w7;1;i5;3;$;50": a weapon, three items and some money. Throws for what is malformed; half a pair counts for nothing.
Bonuses parseBonuses(std::string_view text);

}

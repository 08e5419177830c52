#pragma once

#include "engine/base/List.h"
#include "game/catalogue/FastInventar.h"

#include <string_view>
#include <utility>

namespace tess {

// What a reward gives.
struct BonusDesc {
    int type = 0;    // 1 a weapon, 0 an item, −1 money, −2 gold
    int id = 0;      // of money and gold: their place in the list
    bool operator==(const BonusDesc&) const = default;
};
using Bonuses = List<std::pair<BonusDesc, int>>;    // with counts, in the order of their list

FastInventar thingOf(const BonusDesc& reward);    // none for money

// "w7;1;i5;3;$;50": a weapon, three items and some money. Throws for what is malformed; half a pair counts for nothing.
Bonuses parseBonuses(std::string_view text);

}

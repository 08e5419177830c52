/*
 * Turns the text of a reward into bonuses with their counts, and a bonus into the thing that the
 * inventory knows it by.
 */
#include "game/progress/Bonuses.h"

#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"

#include <algorithm>

namespace tess {

FastInventar thingOf(const BonusDesc& reward) {
    if (reward.type < 0) return FastInventar::NONE;
    return {reward.type == 0 ? InventarType::items : InventarType::weapons, reward.id};
}

Bonuses parseBonuses(std::string_view text) {
    Bonuses bonuses;
    const List<std::string_view> pieces = StringExtensions::Pieces(text, ';');
    for (size_t i = 0; i + 1 < pieces.size(); i += 2) {
        const std::string_view code = pieces[i];
        // Money and gold have no number of their own, so the position of the pair keeps two
        // entries of them apart: in "w7;1;$;50" the money gets id 1.
        const int place = static_cast<int>(i / 2);
        BonusDesc bonus;
        switch (code.empty() ? ' ' : code[0]) {
        case 'w': bonus = {1, DataUtils::ParseInt(code.substr(1))}; break;
        case 'i': bonus = {0, DataUtils::ParseInt(code.substr(1))}; break;
        case '$': bonus = {-1, place}; break;
        case '#': bonus = {-2, place}; break;
        default: bonus = {0, DataUtils::ParseInt(code)};
        }
        const int count = DataUtils::ParseInt(pieces[i + 1]);
        // A repeated code keeps its first place but takes the last count: "i5;1;i5;3" gives one
        // entry with 3, not 4.
        const auto same = std::ranges::find(bonuses, bonus, &Bonuses::value_type::first);
        if (same == bonuses.end())
            bonuses.emplace_back(bonus, count);
        else
            same->second = count;
    }
    return bonuses;
}

}

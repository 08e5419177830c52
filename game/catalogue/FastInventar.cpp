/*
 * Translates things of a catalogue to short codes and back by one table of letters, and names the
 * fields of both structs.
 */
#include "game/catalogue/FastInventar.h"

#include "engine/base/Type.h"
#include "game/core/DataUtils.h"

#include <array>

namespace tess {

namespace {

// Read in both directions, so a pair added here serves ToString and Parse alike.
constexpr std::pair<char, InventarType> letters[] = {{'i', InventarType::items},         {'w', InventarType::weapons},
                                                     {'q', InventarType::weaponSkin},    {'k', InventarType::character},
                                                     {'c', InventarType::characterSkin}, {'$', InventarType::money}};

}

void FastInventar::describe(Describe<FastInventar>& reference) {
    reference.field("Type", &FastInventar::Type).field("Num", &FastInventar::Num);
}

void FastInventarCnt::describe(Describe<FastInventarCnt>& counted) {
    counted.field("fi", &FastInventarCnt::fi).field("cnt", &FastInventarCnt::cnt);
}

std::string FastInventar::ToString() const {
    char letter = 'i';
    for (auto [known, type] : letters) {
        if (is(type)) letter = known;
    }
    return letter + std::to_string(Num);
}

FastInventar FastInventar::Parse(std::string_view code) {
    if (code.empty()) return {InventarType::items, 0};
    for (auto [letter, type] : letters) {
        // Money has no number of its own: "$50" becomes number 0, while "w5" becomes weapon 5.
        if (code[0] == letter) return {type, type == InventarType::money ? 0 : DataUtils::ParseInt(code.substr(1))};
    }
    // Without a known letter the whole code is the number, so "12" is item 12.
    return {InventarType::items, DataUtils::ParseInt(code)};
}

}

#pragma once

#include "engine/base/Json.h"

#include <string>
#include <string_view>

namespace tess {

template<class T>
class Describe;

// A value that rises evenly from the first to the last level of a card, a character or a weapon.
struct LevelRange {
    static float GetImpactFromLevel(float first, float last, int level, int steps) {
        return steps > 0 ? first + (last - first) / static_cast<float>(steps) * static_cast<float>(level) : first;
    }
};

// A card that a player owns or wears.
struct CardProgress {
    static constexpr int topLevel = 4;

    int index = -1;         // number in the catalogue; −1: no card
    int levelCard = 0;      // 0 to 4
    bool hidden = false;    // laid aside for crafting

    CardProgress() = default;
    CardProgress(int card, int level) : index(card), levelCard(level) {}
    explicit operator bool() const { return index >= 0; }

    // A card's code has two characters for the card and one for its level. The code "***" stands for no card.
    static constexpr int codeLength = 3;
    static CardProgress ofCode(std::string_view code);
    std::string code() const;

    friend bool operator==(const CardProgress&, const CardProgress&) = default;
    static void describe(Describe<CardProgress>& card);
};

Json toJson(const CardProgress& card);    // the card's code; null for no card

}

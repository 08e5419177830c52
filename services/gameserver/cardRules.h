#pragma once

#include <algorithm>
#include <array>
#include <span>

// The prices and odds of cards. The game shows them, and the server applies them.
namespace tess::cardRules {

struct Card {
    int rarity, level;    // rarity: common, rare, legendary, unique
};

constexpr int price(Card card) { return (1 << card.level) * (card.rarity + 1) * 100; }

// The odds when these cards are crafted into a new one, in percent by rarity. Nobody can craft a unique card.
using Odds = std::array<int, 4>;
constexpr Odds odds(std::span<const Card> given) {
    if (given.empty()) return {};
    int rare = 0, legendary = 0;
    for (const Card& card : given) {
        constexpr int growth[] = {10, 24, 30, 0};
        const int step = growth[card.rarity] * (card.level + 1);
        rare += step;
        if (card.rarity > 0) legendary += card.rarity == 1 ? step / 2 : step;
    }
    legendary = std::min(legendary, 100);
    rare = std::min(rare, 100 - legendary);
    return {100 - rare - legendary, rare, legendary, 0};
}

}

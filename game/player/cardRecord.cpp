#include "game/player/cardRecord.h"

#include <algorithm>
#include <charconv>

namespace tess {

namespace {

constexpr size_t mostNumbers = 8;
constexpr int topLevel = 4;

bool readNumbers(std::string_view text, std::vector<int>& numbers) {
    const char* next = text.data();
    const char* end = next + text.size();
    while (true) {
        int number = 0;
        auto [after, error] = std::from_chars(next, end, number);
        if (error != std::errc()) return false;
        numbers.push_back(number);
        if (after == end) return true;
        if (*after != ';') return false;
        next = after + 1;
    }
}

}

std::string cardRecord(std::span<const WornCard> slots) {
    std::string text;
    for (const WornCard& card : slots) {
        if (!text.empty()) text += ';';
        text += card.index < 0 ? "-1" : std::to_string(card.index) + ';' + std::to_string(card.level);
    }
    return text;
}

std::optional<std::vector<WornCard>> readCardRecord(std::string_view text, int cardCount) {
    std::vector<int> numbers;
    if (!readNumbers(text, numbers)) return std::nullopt;
    std::vector<WornCard> cards;
    for (size_t i = 0; i < std::min(numbers.size(), mostNumbers); ++i) {
        if (numbers[i] < 0 || numbers[i] >= cardCount) continue;
        if (i + 1 == numbers.size()) return std::nullopt;
        cards.push_back({numbers[i], std::clamp(numbers[i + 1], 0, topLevel)});
        ++i;
    }
    return cards;
}

}

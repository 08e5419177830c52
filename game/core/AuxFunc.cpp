#include "game/core/AuxFunc.h"

#include "engine/base/Random.h"

#include <numeric>

namespace tess {

int AuxFunc::RandomSelectWithChance(const List<int>& values) { return SelectWithChance(values, randomFloat(0, 1)); }

int AuxFunc::SelectWithChance(const List<int>& values, float draw) {
    int sum = std::accumulate(values.begin(), values.end(), 0);
    List<int> totals;
    int total = 0;
    for (int value : values) totals.push_back(total += value ? sum - value : 0);
    float drawn = draw * static_cast<float>(total);
    for (size_t i = 0; i < values.size(); ++i) {
        float low = i ? static_cast<float>(totals[i - 1]) : 0;
        if (values[i] > 0 && drawn >= low && drawn <= static_cast<float>(totals[i])) return static_cast<int>(i);
    }
    return 0;
}

std::string_view StringExtensions::Trimmed(std::string_view text) {
    constexpr std::string_view blanks = " \t\n\v\f\r";
    const size_t start = std::min(text.find_first_not_of(blanks), text.size());
    return text.substr(start, text.find_last_not_of(blanks) + 1 - start);
}

List<std::string> StringExtensions::Split(std::string_view text, int length) {
    List<std::string> pieces;
    if (length <= 0) return pieces;
    for (size_t at = 0; at + length <= text.size(); at += length) pieces.emplace_back(text.substr(at, length));
    return pieces;
}

List<std::string_view> StringExtensions::Pieces(std::string_view text, char separator) {
    List<std::string_view> pieces;
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

}

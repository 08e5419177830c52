#include "game/core/DataUtils.h"

#include "engine/base/Clock.h"
#include "game/core/AuxFunc.h"

#include <algorithm>
#include <charconv>

namespace tess {

namespace {

template<class Number>
Number parse(std::string_view text) {
    Number number = 0;
    auto [read, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || read != text.data() + text.size())
        throw std::invalid_argument("\"" + std::string(text) + "\" is no whole number");
    return number;
}

}

int DataUtils::ParseInt(std::string_view text) { return parse<int>(text); }
int64_t DataUtils::ParseLong(std::string_view text) { return parse<int64_t>(text); }

List<std::pair<int, int>> DataUtils::StringToKwp(std::string_view pairs) {
    List<int> numbers;
    for (std::string_view piece : StringExtensions::Pieces(pairs, ';')) numbers.push_back(ParseInt(piece));
    if (numbers.size() % 2) throw std::invalid_argument("\"" + std::string(pairs) + "\" ends with a key without a value");
    List<std::pair<int, int>> result;
    for (size_t i = 0; i < numbers.size(); i += 2) result.emplace_back(numbers[i], numbers[i + 1]);
    return result;
}

int DataUtils::IntParseFast(std::string_view text) {
    uint32_t value = 0;
    for (char letter : text) {
        if (letter >= '0' && letter <= ':') value = value * 10 + static_cast<uint32_t>(letter - '0');
    }
    return static_cast<int>(value);
}

int DataUtils::TimeAdd(int expiry, int seconds) {
    if (expiry == 1) return 1;
    return (expiry > 0 ? expiry : static_cast<int>(gameTime())) + seconds;
}

uint32_t DataUtils::TimeAdd(uint32_t expiry, uint32_t seconds) {
    if (expiry == 1) return 1;
    return (expiry ? expiry : static_cast<uint32_t>(gameTime())) + seconds;
}

int DataUtils::Median(List<int>& numbers) {
    if (numbers.empty()) return 0;
    std::sort(numbers.begin(), numbers.end());
    size_t middle = numbers.size() / 2;
    if (numbers.size() % 2) return numbers[middle];
    return static_cast<int>((static_cast<int64_t>(numbers[middle - 1]) + numbers[middle]) / 2);
}

std::string DataUtils::Join(const List<int>& numbers, char separator) {
    return ArrayExtensions::Implode(numbers, {&separator, 1});
}

}

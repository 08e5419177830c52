#include "game/core/TryConvert.h"

#include "game/core/AuxFunc.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <string>

namespace tess {

namespace {

template<class T, class... Base>
std::optional<T> whole(std::string_view text, Base... base) {
    T value{};
    const char* end = text.data() + text.size();
    auto [read, error] = std::from_chars(text.data(), end, value, base...);
    return error == std::errc() && read == end ? std::optional(value) : std::nullopt;
}

std::optional<int> wholeNumber(std::string_view text) {
    text = StringExtensions::Trimmed(text);
    if (text.starts_with('+') && text.size() > 1 && text[1] >= '0' && text[1] <= '9') text.remove_prefix(1);
    return whole<int>(text);
}

std::optional<double> number(std::string_view text) {
    text = StringExtensions::Trimmed(text);
    if (text == "Infinity") return std::numeric_limits<double>::infinity();
    if (text == "-Infinity") return -std::numeric_limits<double>::infinity();
    if (text == "NaN") return std::numeric_limits<double>::quiet_NaN();
    if (text.find_first_not_of("0123456789.,+-eE") != std::string_view::npos || text.empty()) return {};
    std::string digits;
    size_t point = std::min(text.find_first_of(".eE"), text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == ',' && (i == 0 || i > point)) return {};
        if (text[i] != ',' && !(text[i] == '+' && i == 0)) digits += text[i];
    }
    return whole<double>(digits);
}

}

int TryConvert::ToInt32(MaybeText text, int otherwise) {
    if (!text) return otherwise;
    if (text->find('.') == std::string_view::npos) return wholeNumber(*text).value_or(otherwise);
    double value = std::trunc(number(*text).value_or(std::numeric_limits<double>::quiet_NaN()));
    bool fits = value >= std::numeric_limits<int>::min() && value <= std::numeric_limits<int>::max();
    return fits ? static_cast<int>(value) : otherwise;
}

int TryConvert::ToInt(MaybeText text, int otherwise) { return text ? wholeNumber(*text).value_or(otherwise) : 0; }

int TryConvert::HexToInt32(MaybeText text, int otherwise) {
    if (!text) return 0;
    if (text->starts_with("0x") || text->starts_with("0X")) text->remove_prefix(2);
    auto bits = whole<uint32_t>(*text, 16);
    return bits ? static_cast<int>(*bits) : otherwise;
}

float TryConvert::ToFloat(MaybeText text, float otherwise) {
    return text ? static_cast<float>(number(*text).value_or(otherwise)) : 0;
}

double TryConvert::ToDouble(MaybeText text) { return text ? number(*text).value_or(0) : 0; }

int TryConvert::wholeOf(const Value& value) {
    if (auto* whole = value.find<int32_t>()) return *whole;
    if (auto* broken = value.find<float>()) return static_cast<int>(*broken);
    return 0;
}

float TryConvert::numberOf(const Value& value) {
    if (auto* whole = value.find<int32_t>()) return static_cast<float>(*whole);
    if (auto* broken = value.find<float>()) return *broken;
    return 0;
}

}

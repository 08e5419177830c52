#include "engine/ui/Length.h"

#include "engine/base/format.h"

namespace tess {

void Length::parse(std::string_view text, Links&) {
    *this = {};
    if (text.empty()) return;
    size_t percent = text.find('%');
    if (percent != std::string_view::npos) {
        part = static_cast<float>(fields::parseNumber(text.substr(0, percent)) / 100);
        text.remove_prefix(percent + 1);
    }
    if (!text.empty()) units = static_cast<float>(fields::parseNumber(text));
    given = true;
}

std::string Length::print(Links&) const {
    if (!given) return "";
    if (part == 0) return shortest(units);
    std::string text = shortest(part * 100) + "%";
    if (units != 0) text += (units > 0 ? "+" : "") + shortest(units);
    return text;
}

void Padding::parse(std::string_view text, Links& links) {
    std::vector<float> numbers;
    fieldType<std::vector<float>>().parse(&numbers, text, links);
    switch (numbers.size()) {
    case 1: *this = Padding(numbers[0]); break;
    case 2: *this = Padding(numbers[0], numbers[1]); break;
    case 4: left = numbers[0], right = numbers[1], top = numbers[2], bottom = numbers[3]; break;
    default: throw std::invalid_argument("\"" + std::string(text) + "\" is not 1, 2 or 4 numbers");
    }
}

std::string Padding::print(Links&) const {
    if (*this == Padding(left)) return shortest(left);
    if (*this == Padding(left, top)) return shortest(left) + " " + shortest(top);
    return shortest(left) + " " + shortest(right) + " " + shortest(top) + " " + shortest(bottom);
}

}

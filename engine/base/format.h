#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

namespace tess {

// All these functions write "." before decimals, in every system language.

// The shortest text that reads back as the same number.
std::string shortest(float value);
std::string shortest(double value);

class FormatArgument {
public:
    FormatArgument(std::integral auto value) : value_(static_cast<int64_t>(value)) {}
    FormatArgument(float value) : value_(value) {}
    FormatArgument(double value) : value_(value) {}
    FormatArgument(bool value) : value_(std::string_view(value ? "true" : "false")) {}
    FormatArgument(const std::convertible_to<std::string_view> auto& text) : value_(std::string_view(text)) {}

    // Throws std::invalid_argument when `form` is none of the forms below.
    std::string text(std::string_view form) const;

private:
    std::variant<int64_t, float, double, std::string_view> value_;
};

// A number in one of these forms; halves round away from zero:
//     "00"    at least two digits          "0.00"  two decimals      "0.#"  one decimal, if it is not 0
//     "D6"    whole number, six digits     "F2"    two decimals      "N0"   1,234,567
//     "X4"    upper-case hexadecimal, at least four digits
inline std::string formatNumber(FormatArgument number, std::string_view form) { return number.text(form); }

// "1 234 567", with blanks at which no line breaks.
std::string inThousands(int64_t number);

// formatText("{0} of {1:00}", name, 7). Braces that name no argument stay as they are.
std::string formatText(std::string_view pattern, std::initializer_list<FormatArgument> arguments);
template<class... Arguments>
std::string formatText(std::string_view pattern, const Arguments&... arguments) {
    return formatText(pattern, std::initializer_list<FormatArgument>{FormatArgument(arguments)...});
}

}

#include "engine/base/format.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>

namespace tess {

namespace {

std::string shortestOf(auto value, auto... form) {
    char text[400];    // the longest number that can be written has 340 characters
    auto [end, error] = std::to_chars(text, text + sizeof text, value, form...);
    return std::string(text, end);
}

// The digits of a number, with its point.
struct Decimal {
    bool negative = false;
    std::string whole;
    std::string fraction;

    explicit Decimal(std::string text) {
        negative = text.starts_with('-');
        if (negative) text.erase(0, 1);
        size_t point = std::min(text.find('.'), text.size());
        whole = text.substr(0, point);
        if (point < text.size()) fraction = text.substr(point + 1);
    }

    void round(size_t decimals) {
        bool up = fraction.size() > decimals && fraction[decimals] >= '5';
        fraction.resize(decimals, '0');
        std::string digits = "0" + whole + fraction;
        for (size_t i = digits.size(); up && i-- > 0;) {
            up = digits[i] == '9';
            digits[i] = up ? '0' : static_cast<char>(digits[i] + 1);
        }
        if (digits.find_first_not_of('0') == std::string::npos) negative = false;
        whole = digits.substr(0, digits.size() - decimals);
        fraction = digits.substr(digits.size() - decimals);
        setWholeDigits(1);
    }

    void setWholeDigits(size_t least) {
        whole.erase(0, std::min(whole.find_first_not_of('0'), whole.size()));
        if (whole.size() < least) whole.insert(0, least - whole.size(), '0');
    }

    std::string text() const { return (negative ? "-" : "") + whole + (fraction.empty() ? "" : "." + fraction); }
};

std::optional<size_t> digitsAfter(std::string_view letter, size_t otherwise) {
    std::string_view digits = letter.substr(1);
    if (digits.empty()) return otherwise;
    if (digits.size() > 2 || digits.find_first_not_of("0123456789") != digits.npos) return {};
    size_t count = 0;
    std::from_chars(digits.data(), digits.data() + digits.size(), count);
    return count;
}

// "0.0#": a 0 is a digit that is always written, a # one that is left out when it is a trailing zero.
bool writePattern(Decimal& number, std::string_view form) {
    size_t point = std::min(form.find('.'), form.size());
    std::string_view whole = form.substr(0, point);
    std::string_view fraction = point < form.size() ? form.substr(point + 1) : std::string_view();
    if (whole.empty() || whole.find_first_not_of('0') != whole.npos) return false;
    size_t always = std::min(fraction.find('#'), fraction.size());
    if (fraction.find_first_not_of('0') < always || fraction.find_first_not_of('#', always) != fraction.npos) return false;
    number.round(fraction.size());
    number.setWholeDigits(whole.size());
    while (number.fraction.size() > always && number.fraction.ends_with('0')) number.fraction.pop_back();
    return true;
}

std::optional<std::string> write(Decimal number, std::string_view form) {
    switch (form[0]) {
    case 'F':
    case 'N': {
        auto decimals = digitsAfter(form, 2);
        if (!decimals) return {};
        number.round(*decimals);
        if (form[0] == 'N')
            for (int at = static_cast<int>(number.whole.size()) - 3; at > 0; at -= 3) number.whole.insert(at, ",");
        return number.text();
    }
    case 'D': {
        auto digits = digitsAfter(form, 1);
        if (!digits || !number.fraction.empty()) return {};
        number.setWholeDigits(std::max<size_t>(*digits, 1));
        return number.text();
    }
    default:
        if (!writePattern(number, form)) return {};
        return number.text();
    }
}

std::optional<std::string> writeHex(int64_t value, std::string_view form) {
    auto least = digitsAfter(form, 1);
    if (!least) return {};
    uint64_t bits = value < 0 && value >= INT32_MIN ? static_cast<uint32_t>(value) : static_cast<uint64_t>(value);
    std::string text = shortestOf(bits, 16);
    for (char& digit : text)
        if (digit >= 'a') digit = static_cast<char>(digit - 'a' + 'A');
    if (text.size() < *least) text.insert(0, *least - text.size(), '0');
    return text;
}

std::optional<std::string> write(const auto& value, std::string_view form) {
    using T = std::decay_t<decltype(value)>;
    if constexpr (std::is_same_v<T, std::string_view>) {
        return std::string(value);
    } else if constexpr (std::is_same_v<T, int64_t>) {
        if (form.empty()) return shortestOf(value);
        if (form[0] == 'X') return writeHex(value, form);
        return write(Decimal(shortestOf(value)), form);
    } else {
        if (form.empty() || !std::isfinite(value)) return shortestOf(value);
        return write(Decimal(shortestOf(value, std::chars_format::fixed)), form);
    }
}

}

std::string shortest(float value) { return shortestOf(value); }
std::string shortest(double value) { return shortestOf(value); }

std::string FormatArgument::text(std::string_view form) const {
    auto text = std::visit([&](const auto& value) { return write(value, form); }, value_);
    if (!text) throw std::invalid_argument("no form of a number: \"" + std::string(form) + "\"");
    return *text;
}

std::string inThousands(int64_t number) {
    std::string text = formatNumber(number, "N0");
    for (size_t at = 0; (at = text.find(',', at)) != std::string::npos;) text.replace(at, 1, "\u00A0");
    return text;
}

std::string formatText(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    std::string text;
    for (size_t open; (open = pattern.find('{')) != pattern.npos;) {
        text += pattern.substr(0, open);
        pattern.remove_prefix(open);
        size_t close = pattern.find('}');
        std::string_view inside = close == pattern.npos ? "" : pattern.substr(1, close - 1);
        size_t index = arguments.size();
        auto [end, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        std::string_view form = inside.substr(end - inside.data());
        if (error == std::errc() && index < arguments.size() && (form.empty() || form.starts_with(':'))) {
            try {
                text += arguments.begin()[index].text(form.substr(std::min<size_t>(1, form.size())));
                pattern.remove_prefix(close + 1);
                continue;
            } catch (const std::invalid_argument&) {
            }
        }
        text += '{';
        pattern.remove_prefix(1);
    }
    return text.append(pattern);
}

}

#include "engine/base/FieldType.h"

#include "engine/base/Type.h"
#include "engine/base/format.h"

#include <charconv>
#include <stdexcept>

namespace tess::fields {

namespace {

[[noreturn]] void fail(std::string_view text, const std::string& wanted) {
    throw std::invalid_argument("\"" + std::string(text) + "\" is not " + wanted);
}

std::string_view trimmed(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\n' || text.front() == '\t' || text.front() == '\r'))
        text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\n' || text.back() == '\t' || text.back() == '\r'))
        text.remove_suffix(1);
    return text;
}

// Takes the next word off the text. Words are separated by blanks and commas.
std::string_view nextWord(std::string_view& rest) {
    size_t start = rest.find_first_not_of(" ,\n\t\r");
    if (start == std::string_view::npos) {
        rest = {};
        return {};
    }
    size_t end = std::min(rest.find_first_of(" ,\n\t\r", start), rest.size());
    std::string_view word = rest.substr(start, end - start);
    rest.remove_prefix(end);
    return word;
}

template<size_t n>
void parseFloats(std::string_view text, float* (&&into)[n], const char* wanted) {
    std::string_view rest = text;
    for (float* number : into) {
        std::string_view word = nextWord(rest);
        if (word.empty()) fail(text, wanted);
        *number = static_cast<float>(parseNumber(word));
    }
    if (!nextWord(rest).empty()) fail(text, wanted);
}

std::string printFloats(std::initializer_list<float> numbers) {
    std::string text;
    for (float number : numbers) {
        if (!text.empty()) text += ' ';
        text += shortest(number);
    }
    return text;
}

}

int64_t parseWhole(std::string_view text, int64_t low, int64_t high) {
    std::string_view word = trimmed(text);
    if (word.starts_with('+')) word.remove_prefix(1);
    int64_t value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size()) fail(text, "a whole number");
    if (value < low || value > high) fail(text, "a number from " + std::to_string(low) + " to " + std::to_string(high));
    return value;
}

double parseNumber(std::string_view text) {
    std::string_view word = trimmed(text);
    if (word.starts_with('+')) word.remove_prefix(1);
    double value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size()) fail(text, "a number");
    return value;
}

int parseEnum(std::string_view text, const EnumNames& names) {
    std::string_view word = trimmed(text);
    for (const auto& [name, value] : names) {
        if (name == word) return value;
    }
    if (names.empty() || (!word.empty() && (std::isdigit(word.front()) || word.front() == '-')))
        return static_cast<int>(parseWhole(word, INT32_MIN, INT32_MAX));
    std::string known;
    for (const auto& [name, value] : names) known += (known.empty() ? "" : ", ") + name;
    fail(text, "one of " + known);
}

std::string printEnum(int value, const EnumNames& names) {
    for (const auto& [name, number] : names) {
        if (number == value) return name;
    }
    return std::to_string(value);
}

// Reads every type of number.
template<class T>
void Text<T>::parse(T& value, std::string_view text) {
    if constexpr (std::is_same_v<T, bool>) {
        std::string_view word = trimmed(text);
        if (word != "true" && word != "false") fail(text, "true or false");
        value = word == "true";
    } else if constexpr (std::is_integral_v<T>) {
        constexpr int64_t high = sizeof(T) == 8 ? INT64_MAX : static_cast<int64_t>(std::numeric_limits<T>::max());
        value = static_cast<T>(parseWhole(text, static_cast<int64_t>(std::numeric_limits<T>::min()), high));
    } else {
        value = static_cast<T>(parseNumber(text));
    }
}

template<class T>
std::string Text<T>::print(const T& value) {
    if constexpr (std::is_same_v<T, bool>)
        return value ? "true" : "false";
    else if constexpr (std::is_integral_v<T>)
        return std::to_string(value);
    else
        return shortest(value);
}

template struct Text<bool>;
template struct Text<int8_t>;
template struct Text<uint8_t>;
template struct Text<int16_t>;
template struct Text<uint16_t>;
template struct Text<int32_t>;
template struct Text<uint32_t>;
template struct Text<int64_t>;
template struct Text<uint64_t>;
template struct Text<float>;
template struct Text<double>;

void Text<Vector2>::parse(Vector2& v, std::string_view text) { parseFloats(text, {&v.x, &v.y}, "two numbers"); }
void Text<Vector3>::parse(Vector3& v, std::string_view text) { parseFloats(text, {&v.x, &v.y, &v.z}, "three numbers"); }
void Text<Vector4>::parse(Vector4& v, std::string_view text) { parseFloats(text, {&v.x, &v.y, &v.z, &v.w}, "four numbers"); }
void Text<Rect>::parse(Rect& r, std::string_view text) {
    parseFloats(text, {&r.x, &r.y, &r.width, &r.height}, "x, y, width and height");
}
void Text<Quaternion>::parse(Quaternion& q, std::string_view text) {
    Vector3 angles;
    parseFloats(text, {&angles.x, &angles.y, &angles.z}, "three angles");
    q = rotationFromAngles(angles);
}
std::string Text<Vector2>::print(const Vector2& v) { return printFloats({v.x, v.y}); }
std::string Text<Vector3>::print(const Vector3& v) { return printFloats({v.x, v.y, v.z}); }
std::string Text<Vector4>::print(const Vector4& v) { return printFloats({v.x, v.y, v.z, v.w}); }
std::string Text<Rect>::print(const Rect& r) { return printFloats({r.x, r.y, r.width, r.height}); }
std::string Text<Quaternion>::print(const Quaternion& q) { return Text<Vector3>::print(anglesOf(q)); }

void Text<Color>::parse(Color& color, std::string_view text) {
    std::string_view word = trimmed(text);
    uint32_t digits = 0;
    if (!word.starts_with('#') || (word.size() != 7 && word.size() != 9)) fail(text, "a colour (#RRGGBB or #RRGGBBAA)");
    auto [end, error] = std::from_chars(word.data() + 1, word.data() + word.size(), digits, 16);
    if (error != std::errc() || end != word.data() + word.size()) fail(text, "a colour (#RRGGBB or #RRGGBBAA)");
    if (word.size() == 7) digits = digits << 8 | 0xff;
    color = toFloats({static_cast<uint8_t>(digits >> 24), static_cast<uint8_t>(digits >> 16),
                      static_cast<uint8_t>(digits >> 8), static_cast<uint8_t>(digits)});
}
std::string Text<Color>::print(const Color& color) {
    auto byte = [](float channel) { return static_cast<int>(clamp01(channel) * 255 + 0.5f); };
    char text[10];
    int alpha = byte(color.a);
    snprintf(text, sizeof text, alpha == 255 ? "#%02X%02X%02X" : "#%02X%02X%02X%02X", byte(color.r), byte(color.g),
             byte(color.b), alpha);
    return text;
}

void Text<Name>::parse(Name& name, std::string_view text) { name = Name(text); }
std::string Text<Name>::print(const Name& name) { return name.text(); }
void Text<std::string>::parse(std::string& value, std::string_view text) { value = text; }
std::string Text<std::string>::print(const std::string& value) { return value; }

void Text<Bytes>::parse(Bytes& bytes, std::string_view text) {
    bytes.clear();
    for (std::string_view rest = text, word; !(word = nextWord(rest)).empty();) {
        if (word.size() % 2) fail(word, "pairs of hexadecimal digits");
        for (size_t at = 0; at < word.size(); at += 2) {
            uint8_t byte = 0;
            auto [end, error] = std::from_chars(&word[at], &word[at] + 2, byte, 16);
            if (error != std::errc() || end != &word[at] + 2) fail(word, "pairs of hexadecimal digits");
            bytes.push_back(byte);
        }
    }
}
std::string Text<Bytes>::print(const Bytes& bytes) {
    static const char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(bytes.size() * 2);
    for (uint8_t byte : bytes) {
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

// Items are separated by blanks or commas; texts, which may contain both, are separated by bars.
void parseList(void* list, std::string_view text, const FieldType& type, Links& links) {
    const FieldType& item = *type.item();
    type.clear(list);
    if (item.words() == 0) {
        for (std::string_view rest = text; !text.empty();) {
            size_t bar = rest.find('|');
            item.parse(type.add(list), trimmed(rest.substr(0, bar)), links);
            if (bar == std::string_view::npos) break;
            rest.remove_prefix(bar + 1);
        }
        return;
    }
    for (std::string_view rest = text, word; !(word = nextWord(rest)).empty();) {
        const char* start = word.data();
        for (int words = 1; words < item.words(); ++words) {
            word = nextWord(rest);
            if (word.empty()) fail(text, type.name());
        }
        item.parse(type.add(list), std::string_view(start, word.data() + word.size() - start), links);
    }
}

std::string printList(const void* value, const FieldType& type, Links& links) {
    void* list = const_cast<void*>(value);
    const FieldType& item = *type.item();
    const char* separator = item.words() == 0 ? "|" : item.words() == 1 ? " " : ", ";
    std::string text;
    for (size_t i = 0; i < type.count(list); ++i) {
        if (i) text += separator;
        text += item.print(type.at(list, i), links);
    }
    return text;
}

void relinkRecord(void* record, const Type& type, const Copies& copies) {
    for (const Field* field : type.fields()) {
        if (!field->type.hasLinks()) continue;
        OpenField open(*field, record, true);
        field->type.relink(open.value, copies);
    }
}

bool recordHasLinks(const Type& type) {
    for (const Field* field : type.fields()) {
        if (field->type.record() != &type && field->type.hasLinks()) return true;
    }
    return false;
}

}

#include "engine/base/utf8.h"

namespace tess {

char32_t readCharacter(std::string_view text, size_t& at) {
    static constexpr char32_t broken = 0xFFFD;
    static constexpr char32_t smallest[] = {0, 0, 0x80, 0x800, 0x10000};
    auto first = static_cast<uint8_t>(text[at++]);
    if (first < 0x80) return first;
    size_t length = first >= 0xF8 ? 0 : first >= 0xF0 ? 4 : first >= 0xE0 ? 3 : first >= 0xC0 ? 2 : 0;
    if (length == 0 || at + length - 1 > text.size()) return broken;
    char32_t character = first & (0x7F >> length);
    for (size_t i = 0; i < length - 1; ++i) {
        auto next = static_cast<uint8_t>(text[at + i]);
        if ((next & 0xC0) != 0x80) return broken;
        character = character << 6 | (next & 0x3F);
    }
    bool surrogate = character >= 0xD800 && character < 0xE000;
    if (character < smallest[length] || character > 0x10FFFF || surrogate) return broken;
    at += length - 1;
    return character;
}

void appendCharacter(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    text += static_cast<char>((0xFF00 >> (more + 1)) | character >> (6 * more));
    while (more-- > 0) text += static_cast<char>(0x80 | (character >> (6 * more) & 0x3F));
}

size_t characterCount(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) readCharacter(text, at);
    return count;
}

std::string shortened(std::string text, size_t mostBytes) {
    if (text.size() <= mostBytes) return text;
    while (mostBytes > 0 && (text[mostBytes] & 0xC0) == 0x80) --mostBytes;
    text.resize(mostBytes);
    return text;
}

std::string upperCase(std::string_view text) {
    std::string upper;
    for (size_t at = 0; at < text.size();) {
        char32_t letter = readCharacter(text, at);
        bool isSmall = (letter >= 'a' && letter <= 'z') || (letter >= 0xE0 && letter <= 0xFE && letter != 0xF7) ||
                       (letter >= 0x430 && letter <= 0x44F);
        if (isSmall) letter -= 32;
        if (letter >= 0x450 && letter <= 0x45F) letter -= 80;
        appendCharacter(upper, letter);
    }
    return upper;
}

}

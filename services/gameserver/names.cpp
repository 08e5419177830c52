/*
 * Checks the spelling of a name and reduces it to a text that it shares with its lookalikes. Both
 * walk the UTF-8 text with a position that readCharacter moves on, and both rest on the same set
 * of letters.
 */
#include "services/gameserver/names.h"

#include "engine/base/utf8.h"

namespace tess {

namespace {

bool isLetter(char32_t sign) {
    // 0xD7 and 0xF7 are the signs for multiplication and division, which lie among the accented
    // letters.
    bool latin = (sign >= 'A' && sign <= 'Z') || (sign >= 'a' && sign <= 'z') ||
                 (sign >= 0xC0 && sign <= 0xFF && sign != 0xD7 && sign != 0xF7);
    bool cyrillic = (sign >= 0x400 && sign <= 0x45F) || sign == 0x490 || sign == 0x491;
    return latin || cyrillic;
}

char32_t lowerCase(char32_t sign) {
    if (!isLetter(sign)) return sign;
    // Only letters come this far, so everything up to 'Z' is a capital. 0xDF is a small letter, so
    // the range ends before it.
    if (sign <= 'Z' || (sign >= 0xC0 && sign <= 0xDE) || (sign >= 0x410 && sign <= 0x42F)) return sign + 32;
    if (sign >= 0x400 && sign <= 0x40F) return sign + 80;
    return sign == 0x490 ? 0x491 : sign;
}

}

bool isCleanName(std::string_view name) {
    constexpr size_t shortest = 3, longest = 20;
    size_t count = characterCount(name);
    // The length is tested first, because front() and back() need a name that isn't empty.
    if (count < shortest || count > longest || name.front() == ' ' || name.back() == ' ') return false;
    if (name.find("  ") != name.npos) return false;
    for (size_t at = 0; at < name.size();) {
        char32_t sign = readCharacter(name, at);
        bool fits = isLetter(sign) || (sign >= '0' && sign <= '9') ||
                    (sign < 0x80 && std::string_view(" -_.!").find(static_cast<char>(sign)) != std::string_view::npos);
        if (!fits) return false;
    }
    return true;
}

std::string lookOf(std::string_view name) {
    // The name is read in small letters, because the capitals of these pairs look alike, too. A small "l" looks like a
    // capital "I".
    constexpr std::u32string_view signs = U"авекмнорстухіїјѕёl0", twins = U"abekmhopctyxiïjsëio";
    std::string look;
    for (size_t at = 0; at < name.size();) {
        const char32_t sign = lowerCase(readCharacter(name, at));
        const size_t place = signs.find(sign);
        // A Cyrillic "В" followed by "0b" becomes "bob". Signs and twins are matched by place, so
        // both texts must stay equally long.
        appendCharacter(look, place == signs.npos ? sign : twins[place]);
    }
    return look;
}

}

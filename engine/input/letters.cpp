#include "engine/input/letters.h"

#include <SDL.h>

#include <cctype>

namespace tess::input {

Key letterAt(Key place) {
    static constexpr std::pair<Key, SDL_Scancode> others[] = {{Key::Quote, SDL_SCANCODE_APOSTROPHE},
                                                              {Key::Comma, SDL_SCANCODE_COMMA},
                                                              {Key::Period, SDL_SCANCODE_PERIOD},
                                                              {Key::Semicolon, SDL_SCANCODE_SEMICOLON}};
    int code = SDL_SCANCODE_UNKNOWN;
    if (place >= Key::A && place <= Key::Z) code = SDL_SCANCODE_A + static_cast<int>(place) - static_cast<int>(Key::A);
    for (const auto& [key, scancode] : others) {
        if (key == place) code = scancode;
    }
    const SDL_Keycode letter = SDL_GetKeyFromScancode(static_cast<SDL_Scancode>(code));
    return letter >= 'a' && letter <= 'z' ? static_cast<Key>(letter) : place;
}

std::string withOwnLetters(std::string text) {
    auto isBetweenWords = [&](size_t at) { return at >= text.size() || text[at] == ' '; };
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] < 'A' || text[i] > 'Z' || !isBetweenWords(i - 1) || !isBetweenWords(i + 1)) continue;
        text[i] = static_cast<char>(std::toupper(static_cast<int>(letterAt(static_cast<Key>(std::tolower(text[i]))))));
    }
    return text;
}

}

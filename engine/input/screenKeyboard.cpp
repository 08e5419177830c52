#include "engine/input/screenKeyboard.h"

#include <SDL.h>

namespace tess::input {

bool hasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }
void showScreenKeyboard(const std::string&) { SDL_StartTextInput(); }
void hideScreenKeyboard() { SDL_StopTextInput(); }
bool isScreenKeyboardShown() { return SDL_IsScreenKeyboardShown(SDL_GetKeyboardFocus()); }

}

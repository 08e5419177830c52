#pragma once

#include "engine/base/FieldType.h"

namespace tess {

// The codes are fixed: content and the game's own key table hold them. A character's key has the code of the character.
// clang-format off
enum class Key : int {
    None = 0, Backspace = 8, Tab = 9, Return = 13, Escape = 27 /* also the back key */, Space = 32, Quote = 39,
    Comma = 44, Minus = 45, Period = 46, Slash = 47,
    Digit0 = 48, Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9,
    Semicolon = 59, Equals = 61, LeftBracket = 91, Backslash = 92, RightBracket = 93, BackQuote = 96,
    A = 97, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    Delete = 127, Up = 273, Down, Right, Left, Insert, Home, End, PageUp, PageDown,
    F1 = 282, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    RightShift = 303, LeftShift, RightControl, LeftControl, RightAlt, LeftAlt,
    Mouse0 = 323 /* left */, Mouse1 /* right */, Mouse2 /* middle */
};
// clang-format on

// "A", "1", "LeftControl", "Mouse0".
const EnumNames& enumNames(Key);

}

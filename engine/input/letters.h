#pragma once

#include "engine/input/Key.h"

#include <string>

namespace tess::input {

// Keys are named by their place on an English keyboard. Returns the key of the letter that the player's own keyboard has
// there, for example Z for W on a French one. Other keys, and letters of other scripts, stay as they are.
Key letterAt(Key place);

// The same for each word of a text that is a single letter: "W A S D" becomes "Z Q S D".
std::string withOwnLetters(std::string text);

}

#pragma once

#include <string>
#include <string_view>

namespace tess {

// Names have 3 to 20 Latin or Cyrillic letters, digits, single blanks and a few signs. The game's font has all of them, and
// no text format of the game uses them as separators.
bool isCleanName(std::string_view name);

// A text that is equal for all names that look alike.
std::string lookOf(std::string_view name);

}

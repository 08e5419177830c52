#pragma once

#include <string>
#include <string_view>

namespace tess {

// 3 to 20 letters of the Latin and Cyrillic scripts, digits, single blanks and a few signs: what the game's font shows
// and none of its formats uses.
bool isCleanName(std::string_view name);

// The same for names that look alike.
std::string lookOf(std::string_view name);

}

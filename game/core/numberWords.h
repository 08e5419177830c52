#pragma once

#include <string>

namespace tess {

// The class of a number, 0 to 9. Some languages have different words for one thing, for a few things and for many.
int calcNameIndex(int number);
const std::string& wordFor(int number, const std::string& one, const std::string& few, const std::string& many);

const std::string& monsterWord(int count);
std::string formatTime(int seconds);    // "2 minutes ": whole minutes, or seconds for a minute at most

}

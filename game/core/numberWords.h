#pragma once

#include <string>

namespace tess {

// Some languages have a word for one thing, another for a few and a third for many: the class of a number, 0 to 9.
int calcNameIndex(int number);
const std::string& wordFor(int number, const std::string& one, const std::string& few, const std::string& many);

const std::string& monsterWord(int count);
std::string formatTime(int seconds);    // "2 minutes ", without what is left over

}

#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tess {

// Reads the character at a byte position and moves the position behind it. Each byte that is no UTF-8 reads as U+FFFD.
char32_t readCharacter(std::string_view text, size_t& at);
void appendCharacter(std::string& text, char32_t character);
size_t characterCount(std::string_view text);
std::string shortened(std::string text, size_t mostBytes);    // cuts between two characters
std::string upperCase(std::string_view text);                 // changes Latin and Cyrillic letters

}

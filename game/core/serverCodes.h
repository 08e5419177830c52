#pragma once

#include <string>
#include <string_view>

namespace tess {

// Numbers as short texts of 64 different digits, the most significant first.
std::string GetServerCode(int number, int width = 0);    // padded to the width
int DecodeServerCode(std::string_view code);             // an unknown character counts as −1

}

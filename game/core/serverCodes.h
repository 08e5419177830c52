#pragma once

#include <string>
#include <string_view>

namespace tess {

// Numbers as short texts: 64 digits, the most significant first.
std::string GetServerCode(int number, int width = 0);    // padded to the width; never negative
int DecodeServerCode(std::string_view code);             // a foreign character counts −1

}

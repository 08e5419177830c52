#pragma once

#include <string>

namespace tess {

// The shortest text that reads back as the same number.
std::string shortest(float value);
std::string shortest(double value);

}

#pragma once

#include <string>

namespace tess {

// The readable form of typeid(…).name().
std::string demangle(const char* type);

}

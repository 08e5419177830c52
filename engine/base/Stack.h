#pragma once

#include <exception>
#include <string>

namespace tess {

// Where the exception was thrown, one function a line; empty when another one was thrown meanwhile.
std::string stackOf(const std::exception& error);

}

#pragma once

#include <exception>
#include <string>

namespace tess {

// The stack at the exception's throw, one function a line; empty when the thread has thrown another one since.
std::string stackOf(const std::exception& error);

}

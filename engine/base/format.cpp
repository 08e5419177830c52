#include "engine/base/format.h"

#include <charconv>

namespace tess {

namespace {

std::string shortestOf(auto value) {
    char text[64];
    auto [end, error] = std::to_chars(text, text + sizeof text, value);
    return std::string(text, end);
}

}

std::string shortest(float value) { return shortestOf(value); }
std::string shortest(double value) { return shortestOf(value); }

}

#include "engine/scene/layers.h"

#include <array>
#include <charconv>
#include <sstream>
#include <stdexcept>

namespace tess {

namespace {

std::array<std::string, 32> names{"Default"};

}

void readLayerNames(std::string_view text) {
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        size_t number;
        std::string name;
        if (words >> number >> name && number < names.size()) names[number] = name;
    }
}

int layerByName(std::string_view name) {
    for (size_t layer = 0; layer < names.size(); ++layer) {
        if (!names[layer].empty() && names[layer] == name) return static_cast<int>(layer);
    }
    int number = -1;
    const char* end = name.data() + name.size();
    if (std::from_chars(name.data(), end, number).ptr == end && number >= 0 && number < 32) return number;
    throw std::invalid_argument("there is no layer \"" + std::string(name) + "\"");
}

std::string layerName(int layer) { return names.at(layer).empty() ? std::to_string(layer) : names[layer]; }

}

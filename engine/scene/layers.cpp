/*
 * Keeps the names of the 32 layers and, for each, a mask of the layers it doesn't meet.
 * readLayerNames goes over the text twice, names first, so that a rule can mention a layer from a
 * later line.
 */
#include "engine/scene/layers.h"

#include <array>
#include <charconv>
#include <sstream>
#include <stdexcept>

namespace tess {

namespace {

std::array<std::string, 32> names{"Default"};
std::array<uint32_t, 32> strangers{};    // bits of the layers that each does not meet, the same both ways

// Calls read(layer, words) for each line, with the words behind the name.
template<class Read>
void readLines(std::string_view text, Read read) {
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        std::istringstream words(line);
        size_t layer;
        std::string name;
        // Lines without a number and a name, or with a number above 31, are skipped.
        if (words >> layer >> name && layer < names.size()) read(layer, name, words);
    }
}

}

void readLayerNames(std::string_view text) {
    readLines(text, [](size_t layer, const std::string& name, std::istream&) { names[layer] = name; });
    readLines(text, [](size_t layer, const std::string&, std::istream& words) {
        std::string rule;
        uint32_t named = 0;
        words >> rule;
        for (std::string other; words >> other;) named |= 1u << layerByName(other);
        // "only" with layers 0 and 4 sets all bits but those two, the layer's own included.
        // Without a rule the mask is 0 and the layer itself shuts out none.
        strangers[layer] = rule == "only" ? ~named : named;
    });
    for (int a = 0; a < 32; ++a) {
        // If layer 17 names layer 3, this sets bit 17 in the mask of layer 3.
        for (int b = 0; b < 32; ++b) strangers[a] |= (strangers[b] >> a & 1) << b;
    }
}

bool layersMeet(int a, int b) { return !(strangers[a] >> b & 1); }
uint32_t layersMeeting(int layer) { return ~strangers[layer]; }

int layerByName(std::string_view name) {
    for (size_t layer = 0; layer < names.size(); ++layer) {
        if (!names[layer].empty() && names[layer] == name) return static_cast<int>(layer);
    }
    // Names go before numbers. An empty text leaves -1 here and so throws.
    int number = -1;
    const char* end = name.data() + name.size();
    if (std::from_chars(name.data(), end, number).ptr == end && number >= 0 && number < 32) return number;
    throw std::invalid_argument("there is no layer \"" + std::string(name) + "\"");
}

std::string layerName(int layer) { return names.at(layer).empty() ? std::to_string(layer) : names[layer]; }

}

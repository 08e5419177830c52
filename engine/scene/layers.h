#pragma once

#include <string>
#include <string_view>

namespace tess {

// The names of the 32 layers are content: one "number name" a line.
void readLayerNames(std::string_view text);
int layerByName(std::string_view name);    // also a number; throws when there is no such layer
std::string layerName(int layer);          // the number when it has no name

}

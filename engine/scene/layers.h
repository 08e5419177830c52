#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace tess {

// The 32 layers are content, one a line: "number name", and which others its colliders meet when those are not all:
// "18 Dead only Default World", "17 Bone not Player".
void readLayerNames(std::string_view text);
int layerByName(std::string_view name);    // also a number; throws when there is no such layer
std::string layerName(int layer);          // the number when it has no name
bool layersMeet(int a, int b);
uint32_t layersMeeting(int layer);    // a bit for each

}

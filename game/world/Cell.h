#pragma once

#include "engine/base/maths.h"

namespace tess {

// A place in the world of cubes; the middle of its cube has the same coordinates.
using Cell = glm::ivec3;

inline Cell cellAt(Vector3 point) { return {roundedToInt(point.x), roundedToInt(point.y), roundedToInt(point.z)}; }

// The number of the item on this cell, as it is used in maps and messages.
inline int itemIdAt(Cell cell) { return cell.x | cell.z << 8 | cell.y << 16; }
inline Cell cellOfItem(int id) { return {id & 255, id >> 16 & 255, id >> 8 & 255}; }

}

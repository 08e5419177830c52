#pragma once

#include "engine/base/maths.h"

namespace tess {

class Object;

// True if an avatar can stay there for longer than a jump or a fall. Cubes are solid, and nobody hangs in the air.
bool canStay(Object& avatar, Vector3 feet);

}

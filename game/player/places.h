#pragma once

#include "engine/base/maths.h"

namespace tess {

class Object;

// True if a body of that size lies in the cubes.
bool isBuried(Vector3 feet);

// True if an avatar can stay there for longer than a jump or a fall. Cubes are solid, and nobody hangs in the air.
bool canStay(Object& avatar, Vector3 feet);

}

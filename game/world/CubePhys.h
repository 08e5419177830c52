#pragma once

#include "engine/base/FieldType.h"

#include <cstdint>

namespace tess {

// The kind of matter at a place of the world.
enum class CubePhys : uint8_t { air, solid, water, ice, ledder, liftOn, lava };

inline EnumNames enumNames(CubePhys) {
    return {{"air", 0}, {"solid", 1}, {"water", 2}, {"ice", 3}, {"ledder", 4}, {"liftOn", 5}, {"lava", 6}};
}

}

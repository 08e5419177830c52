#pragma once

#include "engine/base/FieldType.h"

#include <cstdint>

namespace tess {

// How a surface covers the picture behind it.
enum class Shader : uint8_t {
    solid,      // hides the background
    cutout,     // solid, with holes where the texture is clear
    panes,      // solid, and blended where the texture is more than half clear: cubes, some of which are glass
    blended,    // lets the background through: glass, water
    fading,     // blended, but hides its own far side: for bodies that vanish
    flat,       // solid, without light and shade
    glow        // added to the background: beams, sparks
};

inline EnumNames enumNames(Shader) {
    return {{"solid", 0}, {"cutout", 1}, {"panes", 2}, {"blended", 3}, {"fading", 4}, {"flat", 5}, {"glow", 6}};
}

}

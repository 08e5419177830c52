#pragma once

#include "engine/base/FieldType.h"

#include <cstdint>

namespace tess {

// How a surface is put on the screen.
enum class Shader : uint8_t {
    solid,      // hides what is behind it
    cutout,     // solid, with holes where the texture is clear
    panes,      // solid, and blended where the texture is more than half clear: cubes, some of them glass
    blended,    // lets through what is behind it: glass, water
    fading,     // blended, but hides its own far side: bodies that vanish
    flat,       // solid, without light and shade
    glow        // added to what is behind it: beams, sparks
};

inline EnumNames enumNames(Shader) {
    return {{"solid", 0}, {"cutout", 1}, {"panes", 2}, {"blended", 3}, {"fading", 4}, {"flat", 5}, {"glow", 6}};
}

}

#pragma once

#include "engine/base/FieldType.h"

#include <cstdint>

namespace tess {

// How a surface is put on the screen.
enum class Shader : uint8_t {
    solid,      // hides what is behind it
    cutout,     // solid, with holes where the texture is clear
    blended,    // lets through what is behind it: glass, water
    fading,     // blended, but hides its own far side: bodies that vanish
    flat,       // solid, without light and shade
    glow        // added to what is behind it: beams, sparks
};

inline EnumNames enumNames(Shader) {
    return {{"solid", 0}, {"cutout", 1}, {"blended", 2}, {"fading", 3}, {"flat", 4}, {"glow", 5}};
}

}

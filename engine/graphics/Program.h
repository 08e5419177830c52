#pragma once

#include "engine/base/maths.h"

#include <cstdint>

namespace tess {

// What a surface needs of its shader. Each combination in use becomes a program of its own, which costs time when it is first seen and
// memory for good; so what costs little for a corner or a pixel has no trait.
enum ProgramTrait : uint32_t {
    flatTexture = 1,     // a whole picture
    tiledTexture = 2,    // the tiles of an atlas
    followsBones = 4,
    isLit = 8,    // by the day
    hasHoles = 16,
    hasFog = 32,
    pixelLights = 64,    // by lamps for each pixel, not for each corner
};

struct Program {
    static constexpr int maxBones = 32, maxLights = 4;
    static const Program& with(uint32_t traits);    // and makes it the one in use

    uint32_t id = 0;
    // Places of the uniforms.
    int toClip, toWorld, bones, uvPlace, color, shade, sun, fog, fogColor, lights, lightColors, arriving, outline, arePanes;
    mutable uint64_t setUpFor = 0;    // which camera pass it has the common values of
};

}

#pragma once

#include "engine/base/maths.h"

#include <cstdint>

namespace tess {

// What a surface needs of its shader. Each combination in use becomes a program of its own, without a line too many.
enum ProgramTrait : uint32_t {
    flatTexture = 1,     // a whole picture
    tiledTexture = 2,    // the tiles of an atlas
    followsBones = 4,
    isLit = 8,    // by the day
    hasHoles = 16,
    isPane = 256,    // only what holes leave out
    hasFog = 32,
    pixelLights = 64,      // lamps, for each pixel
    cornerLights = 128,    // lamps, for each corner
};

struct Program {
    static constexpr int maxBones = 32, maxLights = 4;
    static const Program& with(uint32_t traits);    // and makes it the one in use

    uint32_t id = 0;
    // Places of the uniforms.
    int toClip, toWorld, bones, uvPlace, color, shade, sun, fog, fogColor, lightCount, lights, lightColors, arriving,
        outline;
    mutable uint64_t setUpFor = 0;    // which camera pass it has the common values of
};

}

#pragma once

#include "engine/base/maths.h"

#include <array>
#include <cstdint>

namespace tess {

// The features that a surface needs in its shader. Each combination is compiled as a program, which takes time on first use
// and memory for good. So features that cost little per corner or pixel have no trait.
enum ProgramTrait : uint32_t {
    flatTexture = 1,     // one whole picture
    tiledTexture = 2,    // the tiles of an atlas
    followsBones = 4,
    isLit = 8,    // by daylight
    hasHoles = 16,
    hasFog = 32,
    pixelLights = 64,    // lamps light each pixel instead of each corner
};

struct Program {
    static constexpr int maxBones = 32, maxLights = 4;
    static const Program& with(uint32_t traits);    // the program with these traits, which becomes the current one
    static void prepareNext();                      // begins to compile one that battles need, behind a loading screen

    uint32_t id = 0;
    std::array<uint32_t, 2> stages{};    // its shaders while they compile
    // Locations of the uniforms.
    int toClip, toWorld, bones, uvPlace, color, shade, sun, fog, fogColor, lights, lightColors, arriving, outline, arePanes;
    mutable uint64_t setUpFor = 0;    // number of the camera pass whose common values are set
};

}

#pragma once

#include "game/world/CubeWorld.h"

#include <span>

namespace tess {

// A thing that lights up the cubes around it.
struct CubeLight {
    Vector3 position;
    Color color;
};

inline constexpr int brightestSky = 15;    // that of a day; a moon gives a third of it

// Fills the light stores of a world. Sun light falls straight down and then spreads into the shade, losing 16 of its 240
// with each cell; the light of things spreads alike in each colour. Columns at the outer border get no sun of their own.
void lightWorld(CubeWorld& world, const CubeSets& cubes, std::span<const CubeLight> lights, int sky = brightestSky);

}

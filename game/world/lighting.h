#pragma once

#include "game/world/CubeWorld.h"

#include <span>

namespace tess {

// A lamp that lights the cubes around it.
struct CubeLight {
    Vector3 position;
    Color color;
};

inline constexpr int brightestSky = 15;    // the brightness of a day; moonlight has a third of it

// Computes the light of a world. Sunlight falls straight down and then spreads into the shade; it loses 16 of its 240 with
// each cell. The light of lamps spreads in the same way for each colour. Columns at the border get no direct sunlight.
void lightWorld(CubeWorld& world, const CubeSets& cubes, std::span<const CubeLight> lights, int sky = brightestSky);

}

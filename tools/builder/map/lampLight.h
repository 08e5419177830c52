#pragma once

#include "game/world/lighting.h"

namespace tess::builder {

// Computes the light of a world that is baked: the light of each lamp keeps its colour until it ends. In a world built in play,
// light loses as much red as green and blue with each cell, so the rim of a torch's light is red.
void lightInColor(CubeWorld& world, const CubeSets& cubes, std::span<const CubeLight> lamps, int sky);

}

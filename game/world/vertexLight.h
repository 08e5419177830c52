#pragma once

#include "engine/graphics/Mesh.h"
#include "game/world/CubeWorld.h"

namespace tess {

// Colours the corners of a column's mesh by the light in front of its faces. `corner` is the column's lowest cell. From
// quality 1 on, sides towards the sun are a little brighter, and light changes smoothly between cubes. From quality 3 on,
// for maps built in advance, there are no seams.
void lightMesh(MeshArrays& mesh, const CubeWorld& world, Cell corner, int quality);

}

#pragma once

#include "engine/graphics/Mesh.h"
#include "game/world/CubeWorld.h"

namespace tess {

// Colours the corners of a mesh by the light in front of its faces, as GeometryGenerator made it for the column that begins at
// `corner`. From quality 1 on sides that face the sun are a little brighter, and light runs smoothly from cube to cube;
// from 3 on, for maps that are built beforehand, without seams.
void lightMesh(MeshArrays& mesh, const CubeWorld& world, Cell corner, int quality);

}

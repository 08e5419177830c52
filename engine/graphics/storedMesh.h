#pragma once

#include "engine/base/Bytes.h"
#include "engine/graphics/Mesh.h"

namespace tess {

// The content's format for meshes that were made beforehand: the plain arrays, in a file with the extension "mesh".
Bytes store(const MeshArrays& mesh);
MeshArrays readMesh(ByteView stored);    // throws when the bytes are damaged

}

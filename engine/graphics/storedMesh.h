#pragma once

#include "engine/base/Bytes.h"
#include "engine/graphics/Mesh.h"

namespace tess {

// A mesh as the content holds it when it was made beforehand: its arrays as they are, in a file with the extension "mesh".
Bytes store(const MeshArrays& mesh);
MeshArrays readMesh(ByteView stored);    // throws when it is damaged

}

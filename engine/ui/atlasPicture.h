#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Value.h"

namespace tess {

class Texture;

// Reads the picture behind the entries of an atlas. In a page, the file may only name the picture, which is loaded when
// it is first drawn.
Asset<Texture> atlasPicture(Bytes file);

}

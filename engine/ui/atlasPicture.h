#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Value.h"

namespace tess {

class Texture;

// What an atlas holds behind its entries. In a page that may be a note of where the picture is; then it comes when it is first drawn.
Asset<Texture> atlasPicture(Bytes file);

}

#include "engine/ui/atlasPicture.h"

#include "engine/graphics/Texture.h"

namespace tess {

Asset<Texture> atlasPicture(Bytes file) { return make<Texture>(std::move(file)); }

}

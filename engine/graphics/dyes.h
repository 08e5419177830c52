#pragma once

#include "engine/graphics/Material.h"

namespace tess {

// Makes a skin: the dye's paints replace those of the same name in `plain`.
Asset<Material> dyedWith(const Material& dye, const Material& plain);

}

#pragma once

#include "engine/graphics/Material.h"

namespace tess {

// A skin in which the paints of the dye take the places of those with their names.
Asset<Material> dyedWith(const Material& dye, const Material& plain);

}

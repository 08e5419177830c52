#pragma once

#include "engine/base/Name.h"
#include "game/catalogue/FastInventar.h"

namespace tess {

// The sprite of a weapon or an item: it is named like its record. Empty for what has none.
Name pictureOf(const FastInventar& thing);
Name pictureOfCard(int card);

}

#pragma once

#include "engine/base/Name.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// Each thing has a sprite that is named like its record: a white outline among the icons, and a picture of the
// model in "ui/things". Empty for what has none.
Name pictureOf(const FastInventar& thing);
Name coloredPictureOf(const FastInventar& thing);    // weapons as the player has painted them
Name pictureOfCard(int card);

std::string nameOf(const FastInventar& thing);     // for players
std::string aboutOf(const FastInventar& thing);    // what it does; of weapons, how well

}

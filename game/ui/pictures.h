#pragma once

#include "engine/base/Name.h"
#include "game/catalogue/FastInventar.h"

#include <string>

namespace tess {

// A thing's sprite has the name of its record: a white outline among the icons, and a picture of the model in "ui/things".
// Empty for things without a picture.
Name pictureOf(const FastInventar& thing);
Name coloredPictureOf(const FastInventar& thing);    // weapons have the player's paint
Name pictureOfCard(int card);

std::string nameOf(const FastInventar& thing);     // name in the player's language
std::string aboutOf(const FastInventar& thing);    // description; for weapons, their qualities

}

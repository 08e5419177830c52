#pragma once

#include "services/gameserver/Catalogue.h"

#include <string>

namespace tess {

inline constexpr int cardPlaces = 4, clothesPlaces = 7;    // of each character

std::string cardCode(int64_t key);                                 // of card × 5 + level; −1 is none
int drawCard(const Catalogue& catalogue, int common, int rare);    // percent; the rest is legendary

}

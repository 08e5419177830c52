#pragma once

#include "services/gameserver/Catalogue.h"

#include <string>

namespace tess {

inline constexpr int cardPlaces = 4, clothesPlaces = 7;    // for each character

std::string cardCode(int64_t key);                                 // key: card × 5 + level; −1 for no card
int drawCard(const Catalogue& catalogue, int common, int rare);    // odds in percent; the remaining share is legendary

}

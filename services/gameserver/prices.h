#pragma once

#include "engine/base/Json.h"

#include <array>

namespace tess {

// Of each item, by its number; 0: not for sale.
inline constexpr std::array<int, 26> itemPrices = {60, 30,  25,  40,  50, 60, 60, 150, 50, 30, 30,  120, 30,
                                                   0,  100, 150, 300, 0,  0,  0,  0,   0,  0,  200, 80,  80};

// "price" of the login reply.
Json priceList();

}

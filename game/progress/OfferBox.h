#pragma once

#include "engine/base/List.h"

#include <map>
#include <string>

namespace tess {

// A promotion that runs for a limited time.
struct Offer {
    int type = 0;    // which dialog tells of it
};

// The offers that run now, as the login reply lists them.
class OfferBox {
public:
    static const List<Offer>& list();
    // What some of them multiply: "drop" is what rounds bring.
    static inline std::map<std::string, int> special;
};

}

#include "game/progress/OfferBox.h"

#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/server/login.h"

namespace tess {

namespace {

List<Offer> offers;

const LoginPart part("offer", [](const Json& list) {
    List<Offer> now;
    constexpr int doubledRewards = 3;
    for (const Json& offer : list) {
        now.push_back({DataUtils::ParseInt(offer["type"].text())});
        if (now.back().type == doubledRewards) OfferBox::special["drop"] = 2;
    }
    offers = std::move(now);
});

}

const List<Offer>& OfferBox::list() { return offers; }

}

#include "game/progress/OfferBox.h"

#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/server/login.h"

namespace tess {

namespace {

List<Offer> offers;

const LoginPart part("offer", [](const Json& list) {
    List<Offer> now;
    for (const Json& offer : list) now.push_back({DataUtils::ParseInt(offer["type"].text())});
    offers = std::move(now);
});

}

const List<Offer>& OfferBox::list() { return offers; }

}

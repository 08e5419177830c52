#include "game/hud/InLocker.h"

#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

namespace tess {

void InLocker::describe(Describe<InLocker>& place) {
    place.field("top", &InLocker::top).field("outside", &InLocker::outside);
}

void InLocker::update() {
    const bool isHidden = Tess::BCS && Tess::BCS->ps && Tess::BCS->ps->isHide;
    get<Widget>()->changeMargins({}, {}, isHidden ? top : outside, {});
}

}

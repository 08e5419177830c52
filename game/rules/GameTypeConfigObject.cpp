#include "game/rules/GameTypeConfigObject.h"

#include "game/rules/HideConfigObject.h"

namespace tess {

void GameTypeConfigObject::describe(Describe<GameTypeConfigObject>& config) {
    config.field("gametype", &GameTypeConfigObject::gametype)
        .field("damegeDelay", &GameTypeConfigObject::damegeDelay)
        .field("gameMaxTime", &GameTypeConfigObject::gameMaxTime);
}

void HideConfigObject::describe(Describe<HideConfigObject>& config) {
    config.field("moneyforkillplayer", &HideConfigObject::moneyforkillplayer)
        .field("moneyforkillzombie", &HideConfigObject::moneyforkillzombie);
}

}

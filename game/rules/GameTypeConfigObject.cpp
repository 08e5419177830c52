#include "game/rules/GameTypeConfigObject.h"

namespace tess {

void GameTypeConfigObject::describe(Describe<GameTypeConfigObject>& config) {
    config.field("gametype", &GameTypeConfigObject::gametype)
        .field("damegeDelay", &GameTypeConfigObject::damegeDelay)
        .field("gameMaxTime", &GameTypeConfigObject::gameMaxTime);
}

}

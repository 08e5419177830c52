#pragma once

#include "engine/base/Type.h"
#include "game/core/GameType.h"

namespace tess {

// What one game type is tuned with. Types that have more to set derive from it.
class GameTypeConfigObject : public Resource {
    RECORD(GameTypeConfigObject, Resource)

public:
    GameType gametype = GameType::none;
    float damegeDelay = 3;    // seconds after a spawn without damage
    int gameMaxTime = 600;    // seconds
};

}

#pragma once

#include "engine/base/Type.h"
#include "game/core/GameType.h"

namespace tess {

// The settings of one game type. Types with more settings derive from it.
class GameTypeConfigObject : public Resource {
    RECORD(GameTypeConfigObject, Resource)

public:
    GameType gametype = GameType::none;
    float damegeDelay = 3;    // seconds after a spawn without damage
    int gameMaxTime = 600;    // seconds
};

}

#pragma once

#include "game/world/RespawnPoint.h"

namespace tess {

// A place where monsters appear.
class MonsterRespawnScript : public RespawnPoint {
    COMPONENT(MonsterRespawnScript, RespawnPoint)
};

}

#include "game/world/RespawnPoint.h"

#include "engine/scene/Object.h"

namespace tess {

void RespawnPoint::describe(Describe<RespawnPoint>& point) {
    point.field("x", &RespawnPoint::x)
        .field("y", &RespawnPoint::y)
        .field("z", &RespawnPoint::z)
        .field("type", &RespawnPoint::kind)
        .field("secToRespawn", &RespawnPoint::secToRespawn)
        .field("respawnTime", &RespawnPoint::respawnTime);
}

void RespawnPoint::configure(Object& appeared, int number) const { appeared.send("SetRespawnNum", number); }

}

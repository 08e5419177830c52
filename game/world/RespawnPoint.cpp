/*
 * Registers the stored fields of a respawn point and fills in its cell by rounding the object's
 * position.
 */
#include "game/world/RespawnPoint.h"

#include "engine/scene/Object.h"

#include <utility>

namespace tess {

void RespawnPoint::describe(Describe<RespawnPoint>& point) {
    point.field("x", &RespawnPoint::x)
        .field("y", &RespawnPoint::y)
        .field("z", &RespawnPoint::z)
        .field("type", &RespawnPoint::kind)
        .field("secToRespawn", &RespawnPoint::secToRespawn)
        .field("respawnTime", &RespawnPoint::respawnTime);
}

void RespawnPoint::Init() {
    // exchange() returns the old flag, so only the first call takes the cell. A cell changed later
    // survives further calls.
    if (std::exchange(initialized, true)) return;
    const Vector3 place = transform().position();
    x = roundedToInt(place.x);
    y = roundedToInt(place.y);
    z = roundedToInt(place.z);
}

void RespawnPoint::configure(Object& appeared, int number) const { appeared.send("SetRespawnNum", number); }

}

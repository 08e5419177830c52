#include "game/net/enterRoom.h"

#include "game/core/ClientRoot.h"
#include "game/core/Tess.h"

#include <utility>

namespace tess {

bool enterRoom(const Asset<TempMap>& map, const std::function<bool()>& ask) {
    const Asset<TempMap> before = std::exchange(Tess::OH->tempMap, map);    // an offline room is entered within the request
    if (ask()) return true;
    Tess::OH->tempMap = before;    // the level of the room that the player has already entered may still load
    return false;
}

}

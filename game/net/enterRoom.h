#pragma once

#include "game/core/TempMap.h"

#include <functional>

namespace tess {

// All rooms are entered here. `ask` requests one from the realtime service; once the client is in it, the root object begins the
// level of `map`. False if no room can be requested now.
bool enterRoom(const Asset<TempMap>& map, const std::function<bool()>& ask);

}

#include "game/core/TempMap.h"

namespace tess {

void TempMap::describe(Describe<TempMap>& map) {
    map.field("Id", &TempMap::Id)
        .field("GameType", &TempMap::GameType)
        .field("mapName", &TempMap::mapName)
        .field("privateRoom", &TempMap::privateRoom)
        .field("missionId", &TempMap::missionId)
        .field("missionConfig", &TempMap::missionConfig);
}

}

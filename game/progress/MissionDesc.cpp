/*
 * Copies a mission's id, goal, goal numbers and map into a room.
 */
#include "game/progress/MissionDesc.h"

#include "game/core/TempMap.h"

namespace tess {

void MissionDesc::putInto(TempMap& room) const {
    room.missionId = id;
    room.missionType = type;
    room.missionConfig = config;
    room.mapName = mapId;
}

}

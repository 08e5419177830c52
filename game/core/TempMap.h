#pragma once

#include "engine/base/Type.h"
#include "game/core/MapTable.h"

namespace tess {

// The room that the client is in or on its way into, and its map. The matchmaking makes a new one for each room.
class TempMap : public Resource {
    RECORD(TempMap, Resource)

public:
    MapId Id = noMapYet;
    tess::GameType GameType = tess::GameType::none;
    bool CreatedGame = false;    // by this client
    bool privateRoom = false;
    int missionId = 0;
    MissionType missionType = MissionType::none;
    std::string mapName;    // of the scene
    List<int> missionConfig;
    Asset<Resource> endGameStats;    // the last round's result
    int SubGameType = 0;
    std::string roomName;
};

}

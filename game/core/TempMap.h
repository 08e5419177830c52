#pragma once

#include "engine/base/Type.h"
#include "game/core/MapTable.h"

namespace tess {

// The room that the client is in or is entering, and its map. Matchmaking makes a new TempMap for each room.
class TempMap : public Resource {
    RECORD(TempMap, Resource)

public:
    MapId Id = noMapYet;
    tess::GameType GameType = tess::GameType::none;
    bool CreatedGame = false;    // this client has created the room
    bool privateRoom = false;
    int missionId = 0;
    MissionType missionType = MissionType::none;
    std::string mapName;    // name of the scene
    List<int> missionConfig;
    Asset<Resource> endGameStats;    // result of the last round
    int SubGameType = 0;
    std::string roomName;
};

}

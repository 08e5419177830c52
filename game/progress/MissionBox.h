#pragma once

#include "game/progress/MissionDesc.h"

namespace tess {

// All missions, as the game server lists them.
class MissionBox {
public:
    static inline List<MissionDesc> missions;

    static MissionDesc FindMissionById(int id);    // the first one when none has that id
    static MissionDesc RandomMission();            // of those that are open
};

}

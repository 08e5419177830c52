#pragma once

#include "engine/base/List.h"
#include "game/core/GameType.h"
#include "game/progress/Bonuses.h"

#include <string>

namespace tess {

class TempMap;

// A battle with a goal of its own.
struct MissionDesc {
    int id = 0;
    std::string title, desc;
    std::string mapId;    // the scene of its map
    std::string ico;      // "bundle/picture"
    MissionType type = MissionType::none;
    List<int> config;               // numbers of the goal, by type
    int score = 0, maxscore = 0;    // a score below 1: not done yet
    int gold = 0, money = 0;        // for the next time
    int firstGold = 0, firstMoney = 0;
    Bonuses bonus;
    List<int> wave;
    bool enabled = false;
    bool offline = false;    // played alone

    void putInto(TempMap& room) const;
};

}

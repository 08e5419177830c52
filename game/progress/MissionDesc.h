#pragma once

#include "engine/base/List.h"
#include "game/core/GameType.h"
#include "game/progress/Bonuses.h"

#include <string>

namespace tess {

class TempMap;

// A battle that is won by reaching a goal.
struct MissionDesc {
    int id = 0;
    std::string title, desc;
    std::string mapId;    // the scene of the mission's map
    std::string ico;      // "bundle/picture"
    MissionType type = MissionType::none;
    List<int> config;               // numbers of the goal; their meaning depends on the type
    int score = 0, maxscore = 0;    // a score below 1 means that the mission isn't done yet
    int gold = 0, money = 0;        // the reward for the next success
    int firstGold = 0, firstMoney = 0;
    Bonuses bonus;
    List<int> wave;
    bool enabled = false;
    bool offline = false;    // the player is alone in this mission

    void putInto(TempMap& room) const;
};

}

#pragma once

#include "engine/base/List.h"
#include "game/core/GameType.h"

#include <string>

namespace tess {

// A battle with a goal of its own.
struct MissionDesc {
    int id = 0;
    std::string title, desc;
    std::string mapId;    // the scene of its map
    std::string ico;
    MissionType type = MissionType::none;
    List<int> config;               // what the goal is, by type
    int score = 0, maxscore = 0;    // below 1: not done yet
    int gold = 0, money = 0;
    bool enabled = false;
    bool offline = false;    // played alone
};

}

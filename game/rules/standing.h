#pragma once

#include "game/rules/PlayersTable.h"

#include <cstddef>

namespace tess {

enum class GameMode;

// What the table of players is sorted by: kills, or among monsters those who fell to him.
int PlayerInfo::* orderOf(GameMode mode);

// A player's place in the table of the running battle. Players with equal scores share one.
struct Standing {
    size_t place = 0;    // 0 is the first
    size_t players = 0;
    bool isShared = false;
};
Standing standingOf(int onlineId);    // the last place for somebody whom the table doesn't have

}

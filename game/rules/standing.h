#pragma once

#include "game/rules/PlayersTable.h"

#include <cstddef>

namespace tess {

enum class GameMode;

// The number by which the table of players is sorted: kills of players, or of monsters where they are the enemy.
int PlayerInfo::* orderOf(GameMode mode);

// A player's place in the table of the running battle. Players with equal scores share one.
struct Standing {
    size_t place = 0;    // 0 is the first
    size_t players = 0;
    bool isShared = false;
};
Standing standingOf(int onlineId);    // the last place for somebody whom the table doesn't have

}

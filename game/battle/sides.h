#pragma once

#include <optional>

// The rules by which players choose between red and blue.
namespace tess::sides {

// Numbers of players in this team, in the other one, in the room, and at most, and whether the player is in a team.
struct Sides {
    int here = 0, there = 0, players = 0, maximum = 0;
    bool isOwn = false, isOthers = false;
};
bool mayJoin(const Sides& sides);

// The side that newcomers go to; none when both or neither have players.
std::optional<int> emptySide(int red, int blue);

}

#pragma once

#include "game/net/RoomsInfo.h"

#include <array>

namespace tess {

// Fuller rooms come first.
inline bool isFuller(const RoomsInfo& left, const RoomsInfo& right) { return left.players > right.players; }

// Quick play: a room that anybody may enter, of that type and on that map where they are given. Fuller ones are likelier,
// and a team battle among players of the own level is taken at once.
struct QuickChoice {
    const RoomsInfo* room = nullptr;    // none: make one
    GameType type;                      // what to play there
};
QuickChoice chooseRoom(const List<RoomsInfo>& fullerFirst, std::optional<GameType> type, std::optional<MapId> map,
                       int level);

// Two clans in four digits; the second one is 0 while any may come.
std::string clanWarCode(int firstClan, int secondClan);
std::array<int, 2> clansOf(const std::string& clanWarCode);    // both 0 for what is no code
// Whether that war waits for an opponent, or is the own clan's against the other one; 0 is any.
bool isWarOf(const std::string& clanWarCode, int clan);
bool isOpenTo(const std::string& clanWarCode, int ownClan, int otherClan);

}

#pragma once

#include "game/net/RoomsInfo.h"

#include <array>
#include <functional>

namespace tess {

// The map of a room; none when this client doesn't have it, or when the game type can't use it.
const BuiltInMap* playableMap(GameType type, MapId map);
// True also for a room without a map, which may still get a playable one.
bool isPlayable(const RoomsInfo& room);

// Names the room's battle and its map: "Team battle, Yard". A squad gets a random map when it starts, so it has only a battle.
std::string battleOf(const RoomsInfo& room);
// The name by which others find a room that somebody has made for friends. Empty for other rooms.
std::string calledRoom(const std::string& name);

// Fuller rooms come first.
inline bool isFuller(const RoomsInfo& left, const RoomsInfo& right) { return left.players > right.players; }

// True for a room that anybody may enter, with the given type and map if there are any.
bool isOpenBattle(const RoomsInfo& room, std::optional<GameType> type, std::optional<MapId> map);

// Quick play chooses such a room. Fuller rooms are likelier. A
// team battle among players of the own level is taken at once.
struct QuickChoice {
    const RoomsInfo* room = nullptr;    // none: make one
    GameType type;                      // the type of the room, or of the one to make
};
QuickChoice chooseRoom(const List<RoomsInfo>& fullerFirst, std::optional<GameType> type, std::optional<MapId> map,
                       int level);

// Chooses a room for a task, a mission or a clan war: one with friends in it, or else the fullest. Players who see the same
// rooms choose the same one, so friends who press PLAY in the same moment meet.
const RoomsInfo* chooseMeeting(const List<RoomsInfo>& rooms, const std::function<bool(const RoomsInfo&)>& fits);

// The code of a clan war is the two clans in four digits, or more once there are 4096 clans. The second clan is 0 while any
// clan may come.
std::string clanWarCode(int firstClan, int secondClan);
std::array<int, 2> clansOf(const std::string& clanWarCode);    // both 0 for any other text
// isOpenTo() is true for a war that waits for any opponent, and for one between the own clan and `otherClan`; 0 is any clan.
bool isWarOf(const std::string& clanWarCode, int clan);
bool isOpenTo(const std::string& clanWarCode, int ownClan, int otherClan);

}

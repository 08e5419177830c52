#pragma once

#include "engine/net/Realtime.h"
#include "game/core/MapTable.h"

#include <functional>

namespace tess {

// A room as the lobby shows it, and what one asks for when a room is made.
struct RoomsInfo {
    std::string name;
    uint16_t roomType = 0;    // a SubGameType, or the map of a private room
    uint16_t gameType = 0;
    int roomLevel = 0;    // of its maker
    MapId roomMapNumber = noMapYet;
    // In the list "*" where one is needed, or the two clans of a clan war. To join, what the player has typed.
    std::string roomPassword;
    int players = 0, maxPlayers = 0;
    bool gameWithFriends = false;
    List<int> friendsIds;

    GameType type() const { return static_cast<GameType>(gameType); }
    int freePlaces() const { return maxPlayers - players; }
    bool needsPassword() const { return !roomPassword.empty() && type() != GameType::clanwar; }
    static void describe(Describe<RoomsInfo>& room);
};

enum class SubGameType { auto_ = 0, squad = 1, closed = 2, bot = 3 };

// A room's name says what is played: game type, sub type, the maker's level, a random number, and then any text.
std::string roomName(GameType type, int subType, int makerLevel, const std::string& text = "");

// Rooms of other players may have any name and any properties: what is missing or of another kind reads as 0 or absent.
RoomsInfo readRoom(const ListedRoom& room);

// All rooms in the service's order. `friends` says where players are, `friendIds` who of them is known here.
void readRooms(const std::vector<ListedRoom>& listed, const std::vector<FriendPlace>& friends,
               const std::vector<int>& friendIds, List<RoomsInfo>& rooms);

// How many may play: as many as usual, or as the map allows. A private room carries its map in the sub type.
int roomLimit(const MapTable& maps, MapId map, int subType, bool hasPassword, int usual);

}

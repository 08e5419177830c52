#pragma once

#include "engine/net/Realtime.h"
#include "game/core/MapTable.h"

#include <functional>

namespace tess {

// A room as the lobby shows it. Requests for a new room use the same record.
struct RoomsInfo {
    std::string name;
    uint16_t roomType = 0;    // a SubGameType, or the map of a private room
    uint16_t gameType = 0;
    int roomLevel = 0;    // the maker's level
    MapId roomMapNumber = noMapYet;
    // In the room list: "*" for a room with a password, or the code of a clan war. In a request: the typed password.
    std::string roomPassword;
    int players = 0, maxPlayers = 0;
    bool isSquad = false;
    bool gameWithFriends = false;
    List<int> friendsIds;

    GameType type() const { return static_cast<GameType>(gameType); }
    int freePlaces() const { return maxPlayers - players; }
    bool needsPassword() const { return !roomPassword.empty() && type() != GameType::clanwar; }
    static void describe(Describe<RoomsInfo>& room);
};

enum class SubGameType { auto_ = 0, squad = 1, closed = 2, bot = 3 };

// A room's name is a code of game type, sub type, the maker's level and a random number. Any text may follow.
std::string roomName(GameType type, int subType, int makerLevel, const std::string& text = "");

// The game type that a room's name tells; none for a type that this program doesn't know.
GameType typeOfRoom(const std::string& name);

// Rooms of other players may have any name and any properties. A missing value, or one of another kind, reads as 0 or absent.
RoomsInfo readRoom(const ListedRoom& room);

// Reads all rooms in the service's order. `friends` are the places of friends, `friendIds` the friends with a record here.
void readRooms(const std::vector<ListedRoom>& listed, const std::vector<FriendPlace>& friends,
               const std::vector<int>& friendIds, List<RoomsInfo>& rooms);

// The most players of a new room: the usual number, or fewer when the map allows fewer. The sub type of a private room is its
// map.
int roomLimit(const MapTable& maps, MapId map, int subType, bool hasPassword, int usual);

}

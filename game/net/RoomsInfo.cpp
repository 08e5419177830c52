#include "game/net/RoomsInfo.h"

#include "engine/base/Random.h"
#include "game/core/serverCodes.h"

#include <unordered_map>

namespace tess {

void RoomsInfo::describe(Describe<RoomsInfo>& room) {
    room.field("name", &RoomsInfo::name)
        .field("roomType", &RoomsInfo::roomType)
        .field("gameType", &RoomsInfo::gameType)
        .field("roomLevel", &RoomsInfo::roomLevel)
        .field("roomMapNumber", &RoomsInfo::roomMapNumber)
        .field("roomPassword", &RoomsInfo::roomPassword)
        .field("players", &RoomsInfo::players)
        .field("maxPlayers", &RoomsInfo::maxPlayers)
        .field("gameWithFriends", &RoomsInfo::gameWithFriends)
        .field("friendsIds", &RoomsInfo::friendsIds);
}

std::string roomName(GameType type, int subType, int makerLevel, const std::string& text) {
    return GetServerCode(static_cast<int>(type), 1) + GetServerCode(subType, 1) + GetServerCode(makerLevel, 2) +
           GetServerCode(randomInt(0, 4096), 2) + text;
}

// The first digit is the game type. If the first digit is zero, the second digit is the type.
GameType typeOfRoom(const std::string& name) {
    for (size_t i = 0; i < std::min<size_t>(name.size(), 2); ++i) {
        const int type = DecodeServerCode(name.substr(i, 1));
        if (type == 0) continue;
        const EnumNames known = enumNames(GameType());
        const bool isKnown = std::ranges::any_of(known, [&](const auto& one) { return one.second == type; });
        return isKnown ? static_cast<GameType>(type) : GameType::none;
    }
    return GameType::none;
}

RoomsInfo readRoom(const ListedRoom& room) {
    auto digits = [&](size_t at, size_t count) {
        return at + count <= room.name.size() ? std::max(0, DecodeServerCode(std::string_view(room.name).substr(at, count)))
                                              : 0;
    };
    RoomsInfo info;
    info.name = room.name;
    info.gameType = static_cast<uint16_t>(digits(0, 1));
    info.roomType = static_cast<uint16_t>(digits(1, 1));
    info.roomLevel = digits(2, 2);
    info.roomMapNumber = room.properties["m"].as<MapId>(noMapYet);
    info.roomPassword = room.properties["pw"].as<std::string>("");
    info.isSquad = room.properties["squad"].as<bool>(false);
    info.players = room.count;
    info.maxPlayers = room.maximum;
    return info;
}

void readRooms(const std::vector<ListedRoom>& listed, const std::vector<FriendPlace>& friends,
               const std::vector<int>& friendIds, List<RoomsInfo>& rooms) {
    rooms.clear();
    rooms.reserve(listed.size());
    for (const ListedRoom& room : listed) rooms.push_back(readRoom(room));
    if (friends.empty()) return;

    std::unordered_map<std::string_view, RoomsInfo*> byName;
    for (RoomsInfo& room : rooms) byName.emplace(room.name, &room);
    std::unordered_map<std::string, int> known;
    for (int id : friendIds) known.emplace(std::to_string(id), id);
    for (const FriendPlace& place : friends) {
        auto room = byName.find(place.room);
        if (room == byName.end()) continue;
        room->second->gameWithFriends = true;
        if (auto id = known.find(place.userId); id != known.end()) room->second->friendsIds.push_back(id->second);
    }
}

int roomLimit(const MapTable& maps, MapId map, int subType, bool hasPassword, int usual) {
    const BuiltInMap* limits = maps.find(map == noMapYet ? subType : map);
    if (!limits) return usual;
    return hasPassword ? limits->playersTotalMax : std::min(limits->playersMax, usual);
}

}

#include "game/net/matchmaking.h"

#include "engine/base/Random.h"
#include "engine/graphics/TextLayout.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/serverCodes.h"
#include "game/progress/MissionBox.h"

#include <tuple>

namespace tess {

const BuiltInMap* playableMap(GameType type, MapId map) {
    if ((type == GameType::mission) != (map < 0)) return nullptr;
    if (map >= 0) {
        const BuiltInMap* known = Tess::OH->mapTable.find(map);
        return known && known->supports(type) ? known : nullptr;
    }
    const auto mission =
        std::ranges::find(MissionBox::missions, map, [](const MissionDesc& mission) { return -MapId(mission.id); });
    if (mission == MissionBox::missions.end()) return nullptr;
    const BuiltInMap* known = Tess::OH->mapTable.find(mission->mapId);
    return known && known->gameTypesFlags ? known : nullptr;    // a map without game types isn't built yet
}

bool isPlayable(const RoomsInfo& room) {
    const GameType type = typeOfRoom(room.name);
    return type != GameType::none && (room.roomMapNumber == noMapYet || playableMap(type, room.roomMapNumber));
}

bool isOpenBattle(const RoomsInfo& room, std::optional<GameType> type, std::optional<MapId> map) {
    const bool isPublic = room.type() != GameType::mission && room.roomMapNumber != noMapYet && room.roomPassword.empty();
    return isPublic && (!type || room.type() == *type) && (!map || room.roomMapNumber == *map);
}

std::string battleOf(const RoomsInfo& room) {
    const GameType type = typeOfRoom(room.name);
    if (type == GameType::none) return {};
    const std::string battle = Localize::gameTypeStr[static_cast<size_t>(type)];
    if (type == GameType::mission)
        return battle + ", " + Localize::T(MissionBox::FindMissionById(static_cast<int>(-room.roomMapNumber)).title);
    const MapId map = room.roomMapNumber == noMapYet ? room.roomType : room.roomMapNumber;
    return room.isSquad || !playableMap(type, map) ? battle
                                                   : battle + ", " + Localize::buildinMapName[static_cast<size_t>(map)];
}

std::string calledRoom(const std::string& name) {
    constexpr size_t code = 6;    // letters before the maker's name, see roomName()
    return name.size() > code ? strip(std::string_view(name).substr(code)) : "";
}

QuickChoice chooseRoom(const List<RoomsInfo>& fullerFirst, std::optional<GameType> type, std::optional<MapId> map,
                       int level) {
    QuickChoice choice{nullptr, type.value_or(GameType::teams)};
    for (const RoomsInfo& room : fullerFirst) {
        if (!isOpenBattle(room, type, map) || room.freePlaces() < 1) continue;
        choice = {&room, room.type()};
        bool isEven = room.type() == GameType::teams && room.freePlaces() >= 2 && std::abs(room.roomLevel - level) <= 4;
        if (isEven || randomFloat(0, 1) > 0.5f) break;
    }
    return choice;
}

const RoomsInfo* chooseMeeting(const List<RoomsInfo>& rooms, const std::function<bool(const RoomsInfo&)>& fits) {
    const RoomsInfo* best = nullptr;
    const auto rank = [](const RoomsInfo& room) { return std::tie(room.gameWithFriends, room.players, room.name); };
    for (const RoomsInfo& room : rooms) {
        if (room.freePlaces() >= 2 && fits(room) && (!best || rank(room) > rank(*best))) best = &room;
    }
    return best;
}

std::string clanWarCode(int firstClan, int secondClan) {
    const auto width = static_cast<int>(GetServerCode(std::max(firstClan, secondClan), 2).size());
    return GetServerCode(firstClan, width) + GetServerCode(secondClan, width);
}

std::array<int, 2> clansOf(const std::string& clanWarCode) {
    const std::string_view code = clanWarCode;
    const size_t width = code.size() / 2;
    if (width < 2 || code.size() % 2 != 0) return {};
    return {DecodeServerCode(code.substr(0, width)), DecodeServerCode(code.substr(width))};
}

bool isWarOf(const std::string& clanWarCode, int clan) {
    const auto [first, second] = clansOf(clanWarCode);
    return clan != 0 && (first == clan || second == clan);
}

bool isOpenTo(const std::string& clanWarCode, int ownClan, int otherClan) {
    const auto [first, second] = clansOf(clanWarCode);
    if (first == 0 || second == 0) return first != 0;
    return isWarOf(clanWarCode, ownClan) && (otherClan == 0 || isWarOf(clanWarCode, otherClan));
}

}

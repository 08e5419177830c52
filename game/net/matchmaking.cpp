#include "game/net/matchmaking.h"

#include "engine/base/Random.h"
#include "game/core/serverCodes.h"

namespace tess {

QuickChoice chooseRoom(const List<RoomsInfo>& fullerFirst, std::optional<GameType> type, std::optional<MapId> map,
                       int level) {
    QuickChoice choice{nullptr, type.value_or(GameType::teams)};
    for (const RoomsInfo& room : fullerFirst) {
        bool isPublic = room.type() != GameType::mission && room.roomMapNumber != noMapYet && room.roomPassword.empty();
        bool isWanted = (!type || room.type() == *type) && (!map || room.roomMapNumber == *map);
        if (!isPublic || !isWanted || room.freePlaces() < 1) continue;
        choice = {&room, room.type()};
        bool isEven = room.type() == GameType::teams && room.freePlaces() >= 2 && std::abs(room.roomLevel - level) <= 4;
        if (isEven || randomFloat(0, 1) > 0.5f) break;
    }
    return choice;
}

std::string clanWarCode(int ownClan, int otherClan) { return GetServerCode(ownClan, 2) + GetServerCode(otherClan, 2); }

bool isOpenTo(const std::string& clanWarCode, int clan) {
    if (clanWarCode.size() < 4) return false;
    int wanted = DecodeServerCode(std::string_view(clanWarCode).substr(2, 2));
    return wanted == 0 || wanted == clan;
}

}

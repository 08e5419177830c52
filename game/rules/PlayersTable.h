#pragma once

#include "engine/base/List.h"
#include "engine/net/NetworkPlayer.h"

#include <array>

namespace tess {

class Object;
class Pawn;
class PlayerScript;

// One player or bot. What his avatar has to tell, it writes itself: PlayerScript::tell().
struct PlayerInfo {
    std::string Name, UID;
    int onlineId = -1;
    int Frags = 0, Infected = 0, Deaths = 0, Score = 0, GiveDamage = 0, Help = 0, Like = 0, Level = 0, Team = -1,
        serverId = 0;
    Ref<NetworkPlayer> pp;
    Ref<PlayerScript> ps;

    Ref<Pawn> avatar() const;    // the same as ps
};

// Who plays.
class PlayersTable {
public:
    using PlayerInfo = tess::PlayerInfo;
    List<PlayerInfo> playersInfo;    // the best first
    List<int> playersInTeam = List<int>(8);
    int currentNumPlayers = 0, currentNumDeadPlayers = 0;
    List<Ref<Object>> playersRIP;    // where somebody waits for help

    Ref<PlayerScript> FindPlayerById(int id) const;

    // As things stand now. Players whose client has fallen silent count nowhere, however long the room keeps their place.
    struct Count {
        int playing = 0, escaped = 0;
        std::array<int, 4> living{}, dead{};    // by team
        bool isWipedOut(size_t team) const { return living[team] == 0 && dead[team] > 0; }
    };
    Count count() const;
    std::vector<Vector3> placesOfLiving() const;

protected:
    void list(const std::vector<Ref<NetworkPlayer>>& players);
    void refresh(int PlayerInfo::*order);    // asks all avatars, and sorts
};

}

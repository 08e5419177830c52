#pragma once

#include "engine/base/List.h"
#include "engine/net/NetworkPlayer.h"

#include <array>

namespace tess {

class Object;
class Pawn;
class PlayerScript;

// A row of the table: one player or bot. PlayerScript::tell() fills in the values of the avatar.
struct PlayerInfo {
    std::string Name, UID;
    int onlineId = -1;
    int Frags = 0, Infected = 0, Deaths = 0, Score = 0, GiveDamage = 0, Help = 0, Like = 0, Level = 0, Team = -1,
        serverId = 0;
    Ref<NetworkPlayer> pp;
    Ref<PlayerScript> ps;

    Ref<Pawn> avatar() const;    // same as ps
};

// The table of all players and bots in the battle.
class PlayersTable {
public:
    using PlayerInfo = tess::PlayerInfo;
    List<PlayerInfo> playersInfo;    // sorted, the best player first
    List<int> playersInTeam = List<int>(8);
    int currentNumPlayers = 0, currentNumDeadPlayers = 0;
    List<Ref<Object>> playersRIP;    // marks of dead players who wait for help

    Ref<PlayerScript> FindPlayerById(int id) const;

    // The current numbers of players. Avatars whose client has fallen silent aren't counted.
    struct Count {
        int playing = 0, escaped = 0;
        std::array<int, 4> living{}, dead{};    // by team
        bool isWipedOut(size_t team) const { return living[team] == 0 && dead[team] > 0; }
    };
    Count count() const;
    bool mayComeBack(int team = -1) const;    // true while a living player of the team, or of any, has no connection
    static constexpr float patience = 15;     // seconds for which a battle waits for such a player
    std::vector<Vector3> placesOfLiving() const;

protected:
    void list(const std::vector<Ref<NetworkPlayer>>& players);
    void refresh(int PlayerInfo::* order);    // reads the values of all avatars and sorts the table
};

}

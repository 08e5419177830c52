#include "game/battle/TeamControllerBase.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/ObjectsHolderScript.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/net/RoomsInfo.h"
#include "game/player/PlayerScript.h"
#include "game/server/GameParamsScript.h"

#include <algorithm>

namespace tess {

namespace {

Vector3 anyOf(const List<Ref<Object>>& places) {
    if (places.empty()) return GameTypeControllerBase::anywhere;
    return places[randomInt(0, static_cast<int>(places.size()))]->transform().position();
}

// The room's name says on which side the people are.
int teamAgainstBots(const std::string& room) {
    constexpr int firstWithSides = 43, usualVersion = 42;
    constexpr size_t mark = 5;
    const bool hasSides = TryConvert::ToInt32(realtime().version(), usualVersion) >= firstWithSides;
    return hasSides && room.size() > mark ? room[mark] & 1 : 0;
}

}

void TeamControllerBase::describe(Describe<TeamControllerBase>& rules) {
    rules.method("EnterGame", &TeamControllerBase::EnterGame);
}

void TeamControllerBase::Initialize() {
    respawnsRed = world().tagged("RespawnRed");
    respawnsBlue = world().tagged("RespawnBlue");
    respawnsGreen = world().tagged("RespawnGreen");
    respawnsYellow = world().tagged("RespawnYellow");
}

void TeamControllerBase::BeginGame() { EnterGame(DetectTeam()); }

void TeamControllerBase::EnterGame(int team) {
    BattleControllerScript& battle = *Tess::BCS;
    if (battle.battleCamera) battle.battleCamera->setActive(false);
    const List<Ref<Object>>& own = team == 0 ? respawnsRed : respawnsBlue;
    battle.ps = battle.CreatePlayer(anyOf(own.empty() ? List<Ref<Object>>(world().tagged("Respawn")) : own), noRotation);
    if (battle.ps) {
        battle.ps->SetTeam(team, false);
        battle.ps->ShowMyTeam();
    }
    battle.gameProcess = BattleControllerScript::GameProcess::game;
}

Vector3 TeamControllerBase::findSpawnPos(int team) const {
    return team == 0 ? anyOf(respawnsRed) : team == 1 ? anyOf(respawnsBlue) : anywhere;
}

// Half of the players by turns; later ones go where fewer or weaker ones are.
int TeamControllerBase::DetectTeam() const {
    if (Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
        map && map->SubGameType == static_cast<int>(SubGameType::bot))
        return teamAgainstBots(map->roomName);
    const Value& chosen = realtime().player().properties["t"];
    if (!chosen.empty()) return chosen.as<int>(0);
    const std::vector<Ref<NetworkPlayer>> players = realtime().players();
    const int rankStep = Tess::GPS ? std::max(Tess::GPS->rankStep, 1) : 200;
    size_t placed = 0, index = 0;
    int weight[2] = {};
    for (size_t i = 0; i < players.size(); ++i) {
        if (players[i] == realtime().player()) index = i;
        const Value& team = players[i]->properties["t"];
        if (team.empty()) continue;
        ++placed;
        if (const int number = team.as<int>(-1); number == 0 || number == 1)
            weight[number] += std::max(players[i]->properties["r0"].as<int>(0), 1) / rankStep + 1;
    }
    if (players.size() / 2 >= placed) return static_cast<int>(index % 2);
    return weight[0] > weight[1] ? 1 : 0;
}

}

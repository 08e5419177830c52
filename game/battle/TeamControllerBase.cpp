#include "game/battle/TeamControllerBase.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"

#include <algorithm>

namespace tess {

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
    battle.ps = battle.CreatePlayer(findSpawnPos(team), noRotation);
    if (battle.ps) {
        battle.ps->SetTeam(team, false);
        battle.ps->ShowMyTeam();
    }
    battle.gameProcess = BattleControllerScript::GameProcess::game;
}

Vector3 TeamControllerBase::findSpawnPos(int team) const {
    const List<Ref<Object>>& own = team == 0 ? respawnsRed : respawnsBlue;
    const List<Ref<Object>> places = own.empty() ? List<Ref<Object>>(world().tagged("Respawn")) : own;
    if (places.empty()) return anywhere;
    return places[randomInt(0, static_cast<int>(places.size()))]->transform().position();
}

// Half of the players by turns; later ones go where fewer or weaker ones are.
int TeamControllerBase::DetectTeam() const {
    const Value& chosen = realtime().player().properties["t"];
    if (!chosen.empty()) return chosen.as<int>(0);
    std::vector<Ref<NetworkPlayer>> players = realtime().players();
    int placed = 0, index = 0, weight[2] = {};
    for (size_t i = 0; i < players.size(); ++i) {
        if (players[i] == realtime().player()) index = static_cast<int>(i);
        int team = players[i]->properties["t"].as<int>(-1);
        if (team < 0) continue;
        ++placed;
        constexpr int rankStep = 200;
        if (team < 2) weight[team] += std::max(players[i]->properties["r0"].as<int>(0), 1) / rankStep + 1;
    }
    if (static_cast<int>(players.size()) / 2 >= placed) return index % 2;
    return weight[0] > weight[1] ? 1 : 0;
}

}

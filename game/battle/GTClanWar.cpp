#include "game/battle/GTClanWar.h"

#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/RoundEnd.h"
#include "game/net/matchmaking.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/GameParamsScript.h"
#include "game/ui/Tes2UI.h"

#include <utility>

namespace tess {

using GameProcess = Battle::GameProcess;

namespace {

constexpr const char* clansKey = "pw";    // of the room

int ownClan() { return Tess::GPS && Tess::GPS->clan ? Tess::GPS->clan->id : 0; }

}

void GTClanWar::describe(Describe<GTClanWar>& war) {
    war.field("started", &GTClanWar::_started).method("clanids", &GTClanWar::clanids);
}

void GTClanWar::Initialize() {
    TeamShooterController::Initialize();
    if (Tess::GPS) nnplayers = std::max(1, Tess::GPS->clanwarNumPlayers / 2);
}

// Clans

void GTClanWar::readClans() {
    const auto clans = clansOf(realtime().room()->properties[clansKey].as<std::string>(""));
    _clanids.assign(clans.begin(), clans.end());
}

void GTClanWar::publish(int firstClan, int secondClan) const {
    realtime().room()->set({{clansKey, clanWarCode(firstClan, secondClan)}});
}

// The first member of another clan decides who the opponents are. He may have joined while the master was loading the map.
void GTClanWar::findOpponents() {
    if (!realtime().player().isMaster()) return;
    readClans();
    if (_clanids[1] != 0) return;
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        const int his = player->properties["clan"].as<int>(0);
        if (his != 0 && his != _clanids[0]) return publish(_clanids[0], his);
    }
}

void GTClanWar::playerLeft(NetworkPlayer&) {
    if (realtime().player().isMaster() && realtime().players().size() <= 1) publish(ownClan(), 0);
}

// Players

void GTClanWar::BeginGame() { startRoutine(_BeginGame()); }

Routine GTClanWar::_BeginGame() {
    readClans();
    const int own = ownClan();
    while (own != _clanids[0] && _clanids[1] == 0) {    // the master hasn't noticed this player yet
        co_await seconds(0.1f);
        readClans();
    }
    const int team = own == _clanids[0] ? 0 : own == _clanids[1] ? 1 : -1;
    Tess::BCS->RefreshPlayersTable();
    if (team >= 0 && Tess::BCS->playersInTeam[team] < nnplayers) co_return EnterGame(team);
    Tes2UI::MessageBox(team < 0 ? Localize::clan_war_stranger : Localize::clan_war_full, [] {
        if (Tess::BCS) Tess::BCS->ExitGame();
    });
}

// War

// A newcomer may join a war that has lost some players. All others know whether it can have begun.
void GTClanWar::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) return stream.write(_started);
    const bool isNew = !std::exchange(hasHeard_, true);
    if (stream.read<bool>() && !_started) _started = isNew || wasFull();
}

void GTClanWar::UpdateHUD() {
    if (_started)
        TeamShooterController::UpdateHUD();
    else
        tellBattle(&BattleListener::timeLeft, BattleListener::notBegun);
}

bool GTClanWar::isFull() const {
    const Battle& battle = *Tess::BCS;
    return battle.playersInTeam[0] == nnplayers && battle.playersInTeam[1] == nnplayers;
}

// The news of the last player may have come in this frame, and somebody may have left since the master saw both teams full.
bool GTClanWar::wasFull() {
    Tess::BCS->RefreshPlayersTable();
    if (isFull()) fullAt_ = gameTime();
    return gameTime() < fullAt_ + static_cast<float>(delays::longestStall);
}

void GTClanWar::UpdateTick() {
    const Battle& battle = *Tess::BCS;
    if (battle.isReconnecting) hasHeard_ = false;
    if (_started) {
        const bool isOn = battle.gameProcess == GameProcess::game;
        if (isOn) giveOrder(Localize::T("Clan against clan: the side with most kills wins"));
        TeamShooterController::UpdateTick();
        // The server counts the war once a member of each clan has reported its end.
        if (isOn && battle.gameProcess == GameProcess::end && battle.NO) battle.NO->SendClanWarEnd();
        return;
    }
    if (isFull()) fullAt_ = gameTime();
    findOpponents();
    UpdateHUD();
    if (!isFull())
        giveOrder(formatText("{0}: {1}/{2}", Localize::clan_war_wait, battle.playersInTeam[0] + battle.playersInTeam[1],
                             2 * nnplayers));
    else if (realtime().player().isMaster() && battle.gameProcess == GameProcess::game)
        battle.NO->RoundRestart(warBegins);
}

// Starts the war without a pause, with scores, kills and clock reset for everybody.
Routine GTClanWar::_EndRoundAndRestart() {
    Battle& battle = *Tess::BCS;
    _started = true;
    battle.teamScore.assign(4, 0);
    battle.recount.isOpen = false;
    for (const Ref<PlayerScript>& avatar : world().all<PlayerScript>()) avatar->RefreshStats();
    battle.restartClock();
    battle.gameProcess = battle.ps || battle.isReconnecting ? GameProcess::game : GameProcess::start;
    tellBattle(&BattleListener::message, Localize::T("The war begins"), 4.f);
    if (battle.ps) {
        battle.ps->SynhronizePlayer();    // for players who join later
        battle.ps->SurvivalRespawn(placeFor(battle.ps->team).position);
    }
    if (!realtime().player().isMaster()) battle.NO->CatchUp();
    co_return;
}

}

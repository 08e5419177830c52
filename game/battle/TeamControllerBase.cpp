#include "game/battle/TeamControllerBase.h"

#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/battle/sides.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/mapobjects/LukeExit.h"
#include "game/net/NetworkObjectScript.h"
#include "game/net/RoomsInfo.h"
#include "game/player/PlayerScript.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

using GameProcess = Battle::GameProcess;

namespace {

// The room's name contains the side of the players in a battle against bots.
int teamAgainstBots(const std::string& room) {
    constexpr int firstWithSides = 43, usualVersion = 42;
    constexpr size_t mark = 5;
    const bool hasSides = TryConvert::ToInt32(realtime().version(), usualVersion) >= firstWithSides;
    return hasSides && room.size() > mark ? room[mark] & 1 : 0;
}

}

void TeamControllerBase::describe(Describe<TeamControllerBase>& rules) {
    rules.method("EnterGame", &TeamControllerBase::EnterGame).method("SideAsked", &TeamControllerBase::SideAsked);
}

void TeamControllerBase::Initialize() {
    respawnsRed = world().tagged("RespawnRed");
    respawnsBlue = world().tagged("RespawnBlue");
    respawnsGreen = world().tagged("RespawnGreen");
    respawnsYellow = world().tagged("RespawnYellow");
}

void TeamControllerBase::enabled() { Tess::BCS->showTimer(); }

void TeamControllerBase::BeginGame() {
    const Value& chosen = realtime().player().properties["t"];
    Ref<Object> choice = Tes2UI::FindObject("start_teams");
    if (choice_)    // made before the connection was lost
        askForSide(*choice_);
    else if (!chosen.empty() || !choice)
        EnterGame(DetectTeam());
    else
        choice->setActive(true);
}

void TeamControllerBase::askForSide(int team) {
    choice_ = team;
    telling_.stop();
    telling_ = startRoutine(tellChoice(team));
}

// A lost connection takes the hub along, and maybe the answer. A returning client has a new hub and asks again.
Routine TeamControllerBase::tellChoice(int team) {
    while (!Tess::BCS->ps) {
        co_await until([] { return bool(Tess::BCS->NO); });
        const Ref<NetworkObjectScript> hub = Tess::BCS->NO;
        hub->AskForSide(team);
        co_await until([hub] { return !hub || Tess::BCS->ps; });
    }
}

void TeamControllerBase::SideAsked(int player, int team) {
    constexpr float patience = 10;    // seconds in which an avatar appears after its player's request
    if (team != 0 && team != 1) return;
    int counts[2] = {};
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (row.Team != 0 && row.Team != 1) continue;
        ++counts[row.Team];
        std::erase_if(requests_, [&](const Request& request) { return row.pp && row.pp->number() == request.player; });
    }
    std::erase_if(requests_,
                  [&](const Request& request) { return request.player == player || request.time + patience < gameTime(); });
    for (const Request& request : requests_) ++counts[request.team];
    const int others = 1 - team, players = static_cast<int>(realtime().players().size());
    const bool mayJoin = sides::mayJoin({counts[team], counts[others], players, realtime().room()->maximum()});
    const int side = sides::emptySide(counts[0], counts[1]).value_or(mayJoin ? team : others);
    requests_.push_back({player, side, gameTime()});
    if (player == realtime().player().number() && !Tess::BCS->ps) EnterGame(side);
}

void TeamControllerBase::EnterGame(int team) {
    Battle& battle = *Tess::BCS;
    if (battle.battleCamera) battle.battleCamera->setActive(false);
    const SpawnPlace place = placeFor(team);
    battle.ps = battle.CreatePlayer(place.position, place.rotation);
    if (battle.ps) battle.ps->SetTeam(team, false);
    battle.gameProcess = GameProcess::game;
    if (!battle.isTimeOver()) return;
    battle.gameProcess = GameProcess::end;
    tellBattle(&BattleListener::message, Localize::BCS_endGame_timeout, 10.f);
    if (battle.battleCamera) battle.battleCamera->setActive(true);
    if (!battle.ps) return;
    battle.ps->cameraComp->setEnabled(false);
    battle.ps->paused = true;
}

// The call of an escape can overtake the records of the way to the hatch.
bool TeamControllerBase::isAtExit(Pawn& leaving) const {
    return std::ranges::any_of(world().all<LukeExit>(), [&](const Ref<LukeExit>& hatch) {
        const Ref<Collider> zone = hatch->get<Collider>();
        if (hatch->state != LukeExit::open || !zone) return false;
        return leaving.distanceFrom(zone->nearestPoint(leaving.transform().position())) < delays::copyError;
    });
}

void TeamControllerBase::finish() {
    Battle& battle = *Tess::BCS;
    if (battle.gameProcess != GameProcess::game || !(battle.ps || battle.isSpectator())) return;
    const List<int>& scores = battle.teamScore;
    const bool won = battle.ps && wins(scores, battle.ps->team);
    if (won) battle.bonusCounters.add(BonusVariableType::winnerTeam);
    tellWinner();
    isFinished_ = true;
    EndGame(won);
}

// The master's final score can arrive after the end of this client.
void TeamControllerBase::lateUpdate() {
    if (isFinished_) tellWinner();
}

void TeamControllerBase::tellWinner() {
    const List<int>& scores = Tess::BCS->teamScore;
    const std::string& winner = wins(scores, 0)   ? Localize::BCS_red_win
                                : wins(scores, 1) ? Localize::BCS_blue_win
                                                  : Localize::it_is_a_tie;
    const auto [fewer, more] = std::minmax(scores[0], scores[1]);
    Tess::BCS->endGameTitle = winner + "  " + std::to_string(more) + " : " + std::to_string(fewer);
}

bool TeamControllerBase::wins(const List<int>& scores, int team) {
    if (team < 0 || static_cast<size_t>(team) >= scores.size()) return false;
    return std::count_if(scores.begin(), scores.end(), [&](int score) { return score >= scores[team]; }) == 1;
}

Vector3 TeamControllerBase::findSpawnPos(int team) const {
    return team == 0 || team == 1 ? freePlace(team == 0 ? respawnsRed : respawnsBlue, team).position : anywhere;
}

int TeamControllerBase::DetectTeam() const {
    if (Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
        map && map->SubGameType == static_cast<int>(SubGameType::bot))
        return teamAgainstBots(map->roomName);
    const Value& chosen = realtime().player().properties["t"];
    if (!chosen.empty()) return chosen.as<int>(0);
    std::vector<Member> members;
    size_t own = 0;
    for (const Ref<NetworkPlayer>& player : realtime().players()) {
        if (player == realtime().player()) own = members.size();
        // The side of the avatar, or of the choice in the lobby. Avatars of public rooms have no such choice.
        const auto row = std::ranges::find(Tess::BCS->playersInfo, player, &PlayerInfo::pp);
        const int team = row == Tess::BCS->playersInfo.end() ? -1 : row->Team;
        members.push_back({team == -1 ? std::nullopt : std::optional(team), player->properties["r0"].as<int>(0)});
    }
    return teamOf(own, members, Tess::GPS ? std::max(Tess::GPS->rankStep, 1) : 200);
}

// Each member tells his own rank, so ranks decide only between sides of the same size.
int TeamControllerBase::teamOf(size_t own, const std::vector<Member>& members, int rankStep) {
    struct Side {
        int players = 0, weight = 0;
        auto operator<=>(const Side&) const = default;
    };
    size_t placed = 0;
    Side red, blue;
    for (const Member& member : members) {
        if (!member.team) continue;
        ++placed;
        if (*member.team != 0 && *member.team != 1) continue;
        Side& side = *member.team == 0 ? red : blue;
        ++side.players;
        side.weight += std::max(member.rank, 1) / rankStep + 1;
    }
    const bool isLast = placed + 1 >= members.size();    // nobody else is choosing in this moment
    if (members.size() / 2 >= placed && !isLast) return static_cast<int>(own % 2);
    return red > blue ? 1 : 0;
}

}

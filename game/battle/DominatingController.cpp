#include "game/battle/DominatingController.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/DominatingPointScript.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

#include <algorithm>

namespace tess {

void DominatingController::describe(Describe<DominatingController>&) {}

void DominatingController::Initialize() {
    TeamControllerBase::Initialize();
    dpss.clear();
    for (const Ref<Object>& object : world().tagged("DominatingPoint")) {
        if (auto point = object->get<DominatingPointScript>()) dpss.push_back(point);
    }
    std::ranges::sort(dpss, {}, [](const Ref<DominatingPointScript>& point) {
        return std::pair(point->index, point->transform().position().x);
    });
}

void DominatingController::EnterGame(int team) {
    TeamControllerBase::EnterGame(team);
    giveOrder(Localize::T("Hold more points than the others"));
}

size_t DominatingController::pointsOf(int team) const {
    return static_cast<size_t>(std::ranges::count(dpss, team, [](const auto& point) { return point->teamCaptured(); }));
}

bool DominatingController::takeScore(int team) {
    const size_t held = pointsOf(team);
    return held > 0 && static_cast<size_t>(team) < scores_.size() && scores_[team].take(1.0 / held, gameTime());
}

bool DominatingController::mayHold(int point, int team) const {
    const auto its = std::ranges::find(dpss, point, [](const auto& each) { return each->itemId(); });
    return its != dpss.end() && (*its)->mayChangeTo(team);
}

void DominatingController::tellMissed(NetworkPlayer& player) {
    for (const Ref<DominatingPointScript>& point : dpss)
        Tess::BCS->NO->ChangeDominatingPointState(point->itemId(), point->teamCaptured(), player);
}

// The master gives out the points, and a score to those who hold one.
bool DominatingController::waitsForMaster() const {
    if (std::ranges::any_of(dpss, [](const auto& point) { return point->waitsForMaster(); })) return true;
    const List<int>& players = Tess::BCS->playersInTeam;
    const bool isHeld = pointsOf(0) + pointsOf(1) > 0;
    return players[0] && players[1] && isHeld && gameTime() > scoredAt_ + 2 * dominatingScoreDeltaTime;
}

void DominatingController::update() {
    const Battle& battle = *Tess::BCS;
    if (battle.gameProcess != Battle::GameProcess::game) return;
    const int score = battle.teamScore[0] + battle.teamScore[1];
    if (std::exchange(seenScore_, score) != score || scoredAt_ == 0) scoredAt_ = dominatingScoreLastTime = gameTime();
    battle.showTimer();
    tellPoints();
    scorePoints();
    if (std::ranges::any_of(battle.teamScore, [](int score) { return score >= WINSCORE; }) || battle.isTimeOver()) finish();
}

// All clients measure the time since the last score, so a new master continues in the same rhythm.
void DominatingController::scorePoints() {
    if (gameTime() - dominatingScoreLastTime < dominatingScoreDeltaTime) return;
    dominatingScoreLastTime = gameTime();
    const Battle& battle = *Tess::BCS;
    if (!realtime().player().isMaster() || !battle.playersInTeam[0] || !battle.playersInTeam[1]) return;
    for (const Ref<DominatingPointScript>& point : dpss) {
        if (point->teamCaptured() != -1) battle.NO->ChangeTeamScore(1, point->teamCaptured());
    }
}

// Sends the state of the points to the battle screen when it has changed.
void DominatingController::tellPoints() {
    const Ref<PlayerScript> avatar = Tess::BCS->ps;
    std::vector<int> owners;
    std::vector<Vector3> wanted;
    int own = -1;
    for (const Ref<DominatingPointScript>& point : dpss) {
        const Vector3 place = point->transform().position();
        const bool isHere = avatar && !avatar->dead && point->isAt(avatar->transform().position());
        if (isHere) own = static_cast<int>(owners.size());
        if (avatar && !isHere && point->teamCaptured() != avatar->team) wanted.push_back(place + up * 3.4f);
        owners.push_back(point->teamCaptured());
    }
    if (owners == toldOwners_ && own == toldPoint_) return;
    toldOwners_ = owners;
    toldPoint_ = own;
    tellBattle(&BattleListener::pointsHeld, owners, own);
    tellBattle(&BattleListener::placesMarked, wanted);
}

}

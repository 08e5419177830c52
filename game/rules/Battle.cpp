/*
 * Keeps the battle's clock and team scores, drops bonuses and passes news to the listeners. Start
 * and end time are set together from realTime(), and the timer and the check for the end both read
 * that end time.
 */
#include "game/rules/Battle.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "game/rules/BattleListener.h"
#include "game/rules/GameTypeControllerBase.h"

#include <cmath>

namespace tess {

void DropBonus::describe(Describe<DropBonus>& bonus) {
    bonus.field("name", &DropBonus::name).field("probability", &DropBonus::probability).field("isAmmo", &DropBonus::isAmmo);
}

void Battle::describe(Describe<Battle>& battle) {
    battle.field("teamColor", &Battle::teamColor)
        .field("logColor", &Battle::logColor)
        .field("battleCamera", &Battle::battleCamera)
        .field("pointsText", &Battle::pointsText)
        .field("reviveMarker", &Battle::reviveMarker)
        .field("dropBonus", &Battle::dropBonus)
        .field("gameType", &Battle::gameType)
        .field("gameMode", &Battle::gameMode)
        .field("gravity", &Battle::gravity)
        .field("gameEndTime", &Battle::gameEndTime)
        .field("gameProcess", &Battle::gameProcess)
        .field("isReconnecting", &Battle::isReconnecting)
        .field("currentNumPlayers", &Battle::currentNumPlayers)
        .field("teamScore", &Battle::teamScore);
}

// Without a template for the text nothing appears.
void Battle::ShowText(Vector3 place, const std::string& text) const {
    if (pointsText) copy(pointsText, place).send("SetText", text);
}

void Battle::drop(Vector3 place) const {
    // A copy, since the ammo is struck out for this draw only and the configured list must stay
    // whole.
    List<DropBonus> useful = dropBonus;
    if (!traitsOf(gameType).findsAmmo) std::erase_if(useful, [](const DropBonus& bonus) { return bonus.isAmmo; });
    if (useful.empty() || rules().scarcity() > randomFloat(0, 1)) return;
    const DropBonus& bonus = anyOf(useful);
    // Two chances must both succeed: with a scarcity of 0.25 and a probability of 0.5, a bonus
    // appears in 0.75 * 0.5 = 37.5 % of the calls.
    if (bonus.probability >= randomFloat(0, 1)) realtime().create(bonus.name, place);
}

// After the end the master's final score counts, since some members may have heard of the last point in time, others not.
void Battle::score(int team) {
    // Set even after the end, when the score itself no longer changes.
    scoredAt = realTime();
    if (gameProcess != GameProcess::end) ++teamScore[team];
}

void Battle::restartClock() {
    clockRestartedAt = realTime();
    MissionSetParams(0);
}

void Battle::MissionSetParams(float goneTime) {
    gameStartTime = realTime() - goneTime;
    // The cast cuts the fraction off: 30 s gone at 100.7 give a start of 70.7 and, with 600 s, an
    // end at 670 instead of 670.7.
    gameEndTime = _gameMaxTime + static_cast<int>(gameStartTime);
}

bool Battle::isTimeOver() const { return realTime() > static_cast<float>(gameEndTime); }

int Battle::longestTime() const {
    constexpr int ofMission = 3600;    // seconds; the real limit is up to the mission
    return gameType == GameType::mission ? ofMission : _gameMaxTime;
}

void Battle::showTimer() const {
    // Whole seconds, cut towards zero, so the last second shows as 0. Once the time is over by a
    // second or more, listeners get negative numbers.
    tellBattle(&BattleListener::timeLeft, static_cast<int>(static_cast<float>(gameEndTime) - realTime()));
}

void Battle::ShowFrag(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType) const {
    tellBattle(&BattleListener::killed, killer, victim, weaponType);
}

bool Battle::IsNormPing(float milliseconds) {
    constexpr float fatalPing = 200;
    // The sign doesn't matter, and exactly 200 still passes.
    return std::abs(milliseconds) <= fatalPing;
}

}

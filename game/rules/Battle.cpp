#include "game/rules/Battle.h"

#include "game/rules/BattleListener.h"

#include <cmath>

namespace tess {

void Battle::describe(Describe<Battle>& battle) {
    battle.field("teamColor", &Battle::teamColor)
        .field("logColor", &Battle::logColor)
        .field("battleCamera", &Battle::battleCamera)
        .field("gameType", &Battle::gameType)
        .field("gameMode", &Battle::gameMode)
        .field("gravity", &Battle::gravity)
        .field("gameEndTime", &Battle::gameEndTime)
        .field("gameProcess", &Battle::gameProcess)
        .field("isReconnecting", &Battle::isReconnecting)
        .field("currentNumPlayers", &Battle::currentNumPlayers)
        .field("teamScore", &Battle::teamScore);
}

void Battle::restartClock() { MissionSetParams(0); }

void Battle::MissionSetParams(float goneTime) {
    gameStartTime = realTime() - goneTime;
    gameEndTime = _gameMaxTime + static_cast<int>(gameStartTime);
}

bool Battle::isTimeOver() const { return realTime() > static_cast<float>(gameEndTime); }

void Battle::showTimer() const {
    tellBattle(&BattleListener::timeLeft, static_cast<int>(static_cast<float>(gameEndTime) - realTime()));
}

void Battle::ShowFrag(const Ref<PlayerScript>& killer, const Ref<PlayerScript>& victim, int weaponType) const {
    tellBattle(&BattleListener::killed, killer, victim, weaponType);
}

bool Battle::IsNormPing(float milliseconds) {
    constexpr float fatalPing = 200;
    return std::abs(milliseconds) <= fatalPing;
}

}

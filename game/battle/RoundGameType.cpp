#include "game/battle/RoundGameType.h"

#include "game/core/Tess.h"
#include "game/rules/Battle.h"

namespace tess {

using GameProcess = Battle::GameProcess;

void RoundGameType::describe(Describe<RoundGameType>& rules) {
    rules.method("EndRoundAndRestart", &RoundGameType::EndRoundAndRestart);
}

void RoundGameType::EndGame(bool win) {
    if (Tess::BCS->gameProcess != GameProcess::game) return;
    Tess::BCS->EndGame(win ? EndGameType::win : EndGameType::lose, true);
}

void RoundGameType::EndRoundAndRestart() {
    if (Tess::BCS->gameProcess >= GameProcess::end) return;
    Tess::BCS->gameProcess = GameProcess::restart;
    startRoutine(_EndRoundAndRestart());
}

Routine RoundGameType::_EndRoundAndRestart() {
    co_await seconds(5);
    Tess::BCS->gameProcess = GameProcess::game;
    Tess::BCS->restartClock();
}

}

#include "game/battle/TeamShooterController.h"

#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

namespace tess {

void TeamShooterController::describe(Describe<TeamShooterController>&) {}

void TeamShooterController::EnterGame(int team) {
    TeamControllerBase::EnterGame(team);
    giveOrder(Localize::T("Red against blue: the side with most kills wins"));
}

void TeamShooterController::TeamKillOther(int team, int score) {
    for (int point = 0; point < score && (team == 0 || team == 1); ++point) Tess::BCS->score(team);
}

void TeamShooterController::UpdateHUD() { Tess::BCS->showTimer(); }

void TeamShooterController::UpdateTick() {
    UpdateHUD();
    const List<int>& scores = Tess::BCS->teamScore;
    if (scores[0] >= enough || scores[1] >= enough || Tess::BCS->isTimeOver()) finish();
}

}

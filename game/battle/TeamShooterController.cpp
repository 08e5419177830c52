#include "game/battle/TeamShooterController.h"

#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/rules/Battle.h"

namespace tess {

void TeamShooterController::describe(Describe<TeamShooterController>&) {}

void TeamShooterController::TeamKillOther(int team, int score) {
    if (Tess::BCS->NO) Tess::BCS->NO->ChangeTeamScore(score, team);
}

void TeamShooterController::UpdateHUD() { Tess::BCS->showTimer(); }

void TeamShooterController::UpdateTick() {
    UpdateHUD();
    const List<int>& scores = Tess::BCS->teamScore;
    if (scores[0] >= enough || scores[1] >= enough || Tess::BCS->isTimeOver()) finish();
}

}

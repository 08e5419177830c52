#include "game/battle/TeamShooterController.h"

#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/NetworkObjectScript.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"
#include "game/ui/Tes2UI.h"

#include <algorithm>

namespace tess {

using GameProcess = Battle::GameProcess;

void TeamShooterController::describe(Describe<TeamShooterController>&) {}

void TeamShooterController::enabled() { Tess::BCS->showTimer(); }

void TeamShooterController::BeginGame() {
    const Value& chosen = realtime().player().properties["t"];
    Ref<Object> choice = Tes2UI::FindObject("start_teams");
    if (!chosen.empty() || !choice)
        EnterGame(DetectTeam());
    else
        choice->setActive(true);
}

void TeamShooterController::EnterGame(int team) { join(team); }

void TeamShooterController::TeamKillOther(int team, int score) {
    if (Tess::BCS->NO) Tess::BCS->NO->ChangeTeamScore(score, team);
}

void TeamShooterController::UpdateHUD() { Tess::BCS->showTimer(); }

void TeamShooterController::UpdateTick() {
    UpdateHUD();
    Battle& battle = *Tess::BCS;
    const List<int>& scores = battle.teamScore;
    const bool isDecided = scores[0] >= enough || scores[1] >= enough || battle.isTimeOver();
    if (battle.gameProcess != GameProcess::game || !isDecided || !battle.ps) return;
    const bool won = wins(scores, battle.ps->team);
    if (won) battle.bonusCounters.add(BonusVariableType::winnerTeam);
    const std::string& winner = wins(scores, 0)   ? Localize::BCS_red_win
                                : wins(scores, 1) ? Localize::BCS_blue_win
                                                  : Localize::shooter_end_battle;
    const auto [fewer, more] = std::minmax(scores[0], scores[1]);
    battle.endGameTitle = winner + "  " + std::to_string(more) + " : " + std::to_string(fewer);
    EndGame(won);
}

}

#include "game/battle/ShooterController.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/standing.h"
#include "game/server/InventoryScript.h"

namespace tess {

void ShooterController::describe(Describe<ShooterController>&) {}

void ShooterController::enabled() {
    Tess::BCS->showTimer();
    giveOrder(Localize::T("Everybody against everybody: most kills win"));
}

void ShooterController::update() {
    const Battle& battle = *Tess::BCS;
    if (battle.gameProcess == Battle::GameProcess::end && !battle.endGameTitle.empty()) tellWinner();
    if (battle.gameProcess != Battle::GameProcess::game) return;
    Tess::BCS->showTimer();
    if (!battle.ps && !battle.isSpectator()) return;
    if (!battle.isTimeOver()) return;
    if (battle.ps) tellPlace();
    tellWinner();
    EndGame(true);
}

// The first three places are worth a bonus in a battle of several players.
void ShooterController::tellPlace() {
    constexpr BonusVariableType places[] = {BonusVariableType::firstPlace, BonusVariableType::secondPlace,
                                            BonusVariableType::thirdPlace};
    const Standing standing = standingOf(Tess::BCS->playerId());
    const bool counts = standing.players >= 2 && standing.place < std::size(places);
    if (counts) Tess::BCS->bonusCounters.add(places[standing.place]);
}

// Kills in the last seconds may still be on their way when the time is over, so the title follows the table.
void ShooterController::tellWinner() {
    const auto& players = Tess::BCS->playersInfo;
    Tess::BCS->endGameTitle = players.size() < 2 ? Localize::shooter_end_battle
                              : standingOf(players.front().onlineId).isShared
                                  ? Localize::it_is_a_tie
                                  : formatText(Localize::T("{0} wins", "{0} wins"), players.front().Name);
}

}

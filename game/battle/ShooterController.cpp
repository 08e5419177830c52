#include "game/battle/ShooterController.h"

#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/hud/UIHUD.h"
#include "game/hud/hudValues.h"
#include "game/player/PlayerScript.h"

#include <algorithm>

namespace tess {

void ShooterController::describe(Describe<ShooterController>&) {}

void ShooterController::enabled() { Tess::BCS->showTimer(); }

void ShooterController::update() {
    BattleControllerScript& battle = *Tess::BCS;
    if (battle.gameProcess != BattleControllerScript::GameProcess::game) return;
    battle.showTimer();
    if (!battle.ps || !battle.isTimeOver()) return;
    countPlace();
    EndGame(true);
}

// The first three are worth a bonus.
void ShooterController::countPlace() const {
    BattleControllerScript& battle = *Tess::BCS;
    const auto& players = battle.playersInfo;
    const size_t own =
        std::ranges::find(players, battle.playerId(), &BattleControllerScript::PlayerInfo::onlineId) - players.begin();
    constexpr BonusVariableType places[] = {BonusVariableType::firstPlace, BonusVariableType::secondPlace,
                                            BonusVariableType::thirdPlace};
    const size_t place = std::min(own, players.size() - 1);
    if (players.size() >= 2 && place < std::size(places)) battle.bonusCounters.add(places[place]);
}

}

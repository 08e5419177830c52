#include "game/battle/ShooterController.h"

#include "engine/base/format.h"
#include "engine/scene/World.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

void ShooterController::describe(Describe<ShooterController>&) {}

void ShooterController::enabled() { Tess::BCS->showTimer(); }

void ShooterController::update() {
    const Battle& battle = *Tess::BCS;
    if (battle.gameProcess != Battle::GameProcess::game) return;
    Tess::BCS->showTimer();
    if (!battle.ps) return;
    // Clients end a little apart, so players who have just left stay in the ranking.
    constexpr float leaving = 2;    // seconds
    const Standing now = ownStanding();
    if (now.players >= standing_.players || realTime() + leaving < static_cast<float>(battle.gameEndTime)) standing_ = now;
    if (!battle.isTimeOver()) return;
    tellPlace();
    EndGame(true);
}

ShooterController::Standing ShooterController::ownStanding() const {
    const auto& players = Tess::BCS->playersInfo;
    auto own = std::ranges::find(players, Tess::BCS->playerId(), &Battle::PlayerInfo::onlineId);
    return {std::min<size_t>(own - players.begin(), players.size() - 1), players.size()};
}

// The first three players get a bonus if there are players behind them.
void ShooterController::tellPlace() const {
    constexpr BonusVariableType places[] = {BonusVariableType::firstPlace, BonusVariableType::secondPlace,
                                            BonusVariableType::thirdPlace};
    const bool counts = standing_.players >= 2 && standing_.place < std::size(places);
    if (counts) Tess::BCS->bonusCounters.add(places[standing_.place]);
    const auto& players = Tess::BCS->playersInfo;
    Tess::BCS->endGameTitle = players.size() < 2 ? Localize::shooter_end_battle
                                                 : formatText(Localize::T("{0} wins", "{0} wins"), players.front().Name);
}

}

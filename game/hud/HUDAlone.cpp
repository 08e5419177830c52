#include "game/hud/HUDAlone.h"

#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <algorithm>

namespace tess {

void HUDAlone::describe(Describe<HUDAlone>& alone) { alone.field("line", &HUDAlone::line); }

void HUDAlone::update() {
    if (!Tess::BCS) return;
    const GameTypeTraits& traits = traitsOf(Tess::BCS->gameType);
    const bool isFight = traits.isOffered && !traits.hasZombies && !traits.hasMonsters;
    const auto& players = Tess::BCS->playersInfo;
    auto has = [&](int side) {
        return std::ranges::any_of(players, [&](const PlayerInfo& row) { return row.ps && row.ps->team == side; });
    };
    const bool hasOpponents = traits.choosesSides
                                  ? has(0) && has(1)
                                  : std::ranges::count_if(players, [](const PlayerInfo& row) { return bool(row.ps); }) > 1;
    line->setActive(isFight && Tess::BCS->ps && !hasOpponents);
}

}

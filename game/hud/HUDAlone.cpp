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
    const auto avatars = std::ranges::count_if(Tess::BCS->playersInfo, [](const PlayerInfo& row) { return bool(row.ps); });
    line->setActive(traits.isOffered && !traits.hasZombies && !traits.hasMonsters && Tess::BCS->ps && avatars < 2);
}

}

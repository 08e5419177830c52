#include "game/battle/monsterPlaces.h"

#include "engine/base/Random.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

bool isAwayFromPlayers(Vector3 place) {
    constexpr float nearest = 12;    // metres
    return std::ranges::all_of(Tess::BCS->placesOfLiving(),
                               [&](Vector3 player) { return glm::distance(player, place) > nearest; });
}

std::optional<Vector3> anyMonsterPlace() {
    std::vector<Vector3> places;
    for (const Ref<MonsterRespawnScript>& point : Tess::WHS->monsterRespawnS) {
        if (point) places.push_back(point->transform().position());
    }
    std::vector<Vector3> away;
    std::ranges::copy_if(places, std::back_inserter(away), isAwayFromPlayers);
    const std::vector<Vector3>& free = away.empty() ? places : away;
    return free.empty() ? std::nullopt : std::optional(anyOf(free));
}

}

#include "game/battle/GameTypeControllerBase.h"

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/battle/BattleControllerScript.h"
#include "game/core/Tess.h"
#include "game/hud/HUDPoints.h"
#include "game/hud/UIHUD.h"
#include "game/hud/hudValues.h"
#include "game/player/PlayerScript.h"

#include <algorithm>
#include <limits>

namespace tess {

void GameTypeControllerBase::describe(Describe<GameTypeControllerBase>& rules) {
    rules.field("syncStart", &GameTypeControllerBase::syncStart);
}

void GameTypeControllerBase::created() {
    hud = Tess::BCS ? Tess::BCS->hud : nullptr;
    if (hud->timer) hud->timer->object().setActive(false);
    Initialize();
}

int GameTypeControllerBase::CalcGameStats() const { return Tess::BCS->ps ? Tess::BCS->ps->points : 0; }

void GameTypeControllerBase::DisplayPoints() const {
    hud->points->list.clear();
    for (const Ref<Object>& place : Tess::BCS->playersRIP) {
        if (place) hud->points->list.push_back(place->transform().position());
    }
}

Vector3 GameTypeControllerBase::respawnPlace() const {
    struct Place {
        Vector3 position;
        float distance;    // to the nearest living player
    };
    std::vector<Place> places;
    for (const Ref<Object>& point : world().tagged("Respawn")) {
        Place place{point->transform().position(), std::numeric_limits<float>::max()};
        for (const auto& row : Tess::BCS->playersInfo) {
            if (row.ps && !row.ps->dead)
                place.distance = std::min(place.distance, glm::distance(place.position, row.ps->transform().position()));
        }
        places.push_back(place);
    }
    if (places.empty()) return anywhere;
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.distance < b.distance; });
    int count = static_cast<int>(places.size());
    return places[randomInt(std::max(0, count - 2), count)].position;
}

}

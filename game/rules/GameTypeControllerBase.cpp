#include "game/rules/GameTypeControllerBase.h"

#include "engine/base/Random.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"

#include <algorithm>
#include <limits>

namespace tess {

GameTypeControllerBase& rules() {
    static auto& ofNoBattle = *new GameTypeControllerBase;
    GameTypeControllerBase* running = Tess::BCS ? Tess::BCS->gameTypeController.get() : nullptr;
    return running ? *running : ofNoBattle;
}

void GameTypeControllerBase::describe(Describe<GameTypeControllerBase>& rules) {
    rules.field("syncStart", &GameTypeControllerBase::syncStart);
}

void GameTypeControllerBase::created() {
    hud = Tess::BCS ? Tess::BCS->hud : nullptr;
    Initialize();
}

int GameTypeControllerBase::CalcGameStats() const { return Tess::BCS ? Tess::BCS->ownPoints() : 0; }

void GameTypeControllerBase::DisplayPoints() const {
    std::vector<Vector3> places;
    for (const Ref<Object>& place : Tess::BCS->playersRIP) {
        if (place) places.push_back(place->transform().position());
    }
    Tess::BCS->showPoints(places);
}

Vector3 GameTypeControllerBase::respawnPlace() const {
    struct Place {
        Vector3 position;
        float distance;    // to the nearest living player
    };
    std::vector<Place> places;
    const std::vector<Vector3> living = Tess::BCS->placesOfLiving();
    for (const Ref<Object>& point : world().tagged("Respawn")) {
        Place place{point->transform().position(), std::numeric_limits<float>::max()};
        for (Vector3 other : living) place.distance = std::min(place.distance, glm::distance(place.position, other));
        places.push_back(place);
    }
    if (places.empty()) return anywhere;
    std::sort(places.begin(), places.end(), [](const Place& a, const Place& b) { return a.distance < b.distance; });
    int count = static_cast<int>(places.size());
    return places[randomInt(std::max(0, count - 2), count)].position;
}

}

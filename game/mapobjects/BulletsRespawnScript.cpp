#include "game/mapobjects/BulletsRespawnScript.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/mapobjects/AutoDestroyScript.h"
#include "game/mapobjects/NetItem.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>
#include <numeric>

namespace tess {

void BulletsRespawnScript::describe(Describe<BulletsRespawnScript>& place) {
    place.field("prerespawnDelay", &BulletsRespawnScript::prerespawnDelay)
        .field("respawnPeriod", &BulletsRespawnScript::respawnPeriod)
        .field("respawnGO", &BulletsRespawnScript::respawnGO)
        .field("respawnRandomWeight", &BulletsRespawnScript::respawnRandomWeight)
        .method("check", &BulletsRespawnScript::check);
}

void BulletsRespawnScript::start() {
    if (respawnGO.empty() || respawnGO.size() != respawnRandomWeight.size())
        throw std::invalid_argument("a place for supplies needs a weight for each kind");
    dueAt_ = gameTime() + prerespawnDelay;
    invokeRepeating("check", 1, 1);
}

// Every client keeps the time of the next supplies, so a new master can continue.
void BulletsRespawnScript::check() {
    if (!Tess::BCS || Tess::BCS->gameProcess != Battle::GameProcess::game || !rules().traits().hasZombies) return;
    if (!isTaken()) {
        dueAt_ = gameTime() + respawnPeriod;
    } else if (gameTime() >= dueAt_ && realtime().room() && realtime().player().isMaster()) {
        const Ref<Object> made = realtime().createRoomObject(choose().root().name(), transform().position());
        if (Ref<AutoDestroyScript> end = made ? made->get<AutoDestroyScript>() : nullptr) end->nonDestroy = true;
    }
}

bool BulletsRespawnScript::isTaken() const {
    constexpr float reach = 1;    // metres
    return std::ranges::none_of(world().all<NetItem>(), [this](const Ref<NetItem>& item) {
        return glm::distance(item->transform().position(), transform().position()) < reach;
    });
}

const Template& BulletsRespawnScript::choose() const {
    float lot = randomFloat(0, std::accumulate(respawnRandomWeight.begin(), respawnRandomWeight.end(), 0.f));
    size_t chosen = 0;
    while (chosen + 1 < respawnGO.size() && lot >= respawnRandomWeight[chosen]) lot -= respawnRandomWeight[chosen++];
    return *respawnGO[chosen];
}

}

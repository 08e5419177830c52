#include "game/battle/MasterWatch.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

void MasterWatch::describe(Describe<MasterWatch>& watch) {
    watch.method("MonsterOutlivesHits", &MasterWatch::MonsterOutlivesHits);
}

void MasterWatch::created() {
    realtime().listeners.add(*this);
    enteredAt_ = stuckSince_ = realTime();
}
void MasterWatch::destroyed() { realtime().listeners.remove(*this); }

void MasterWatch::update() {
    const Ref<NetworkRoom> room = realtime().room();
    constexpr float moment = 0.5f;    // seconds; the monsters complain in each frame
    const bool isHeldUp = room && !get<Battle>()->isReconnecting && !realtime().player().isMaster() &&
                          (rules().waitsForMaster() || isMapReplaced() || realTime() < hitsIgnoredAt_ + moment);
    if (!isHeldUp) stuckSince_ = realTime();
    const bool waits = realTime() - stuckSince_ > patience;
    if (std::exchange(tellsWaiting_, waits) != waits && room) room->waitForMaster(waits);
    if (isHeldUp && neverBegins())
        object().send("giveUp", Localize::T("The battle didn't begin, so you have left it. The next search avoids it."));
}

// Others may need a long time for a monster or a flag, so a battle that has gone on once is never left.
bool MasterWatch::neverBegins() const {
    constexpr float arrival = 30;    // seconds
    return realtime().players().size() == 2 && stuckSince_ < enteredAt_ + arrival && realTime() > stuckSince_ + 3 * patience;
}

// A changed master could write another map into the room, and newcomers would go there.
bool MasterWatch::isMapReplaced() {
    const Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
    const Ref<NetworkRoom> room = realtime().room();
    return map && room && !rules().mayMoveOn() && room->properties["m"].as<MapId>(map->Id) != map->Id;
}

void MasterWatch::masterSwitched(NetworkPlayer& master) {
    stuckSince_ = realTime();
    tellsWaiting_ = false;
    if (master.isLocal() && isMapReplaced()) realtime().room()->set({{"m", Tess::OH->tempMap->Id}});
}

}

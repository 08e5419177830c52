#include "game/battle/MasterWatch.h"

#include "engine/net/Realtime.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

void MasterWatch::describe(Describe<MasterWatch>&) {}

void MasterWatch::created() {
    realtime().listeners.add(*this);
    stuckSince_ = realTime();
}
void MasterWatch::destroyed() { realtime().listeners.remove(*this); }

void MasterWatch::update() {
    const Ref<NetworkRoom> room = realtime().room();
    const bool isHeldUp =
        room && !get<Battle>()->isReconnecting && !realtime().player().isMaster() && rules().waitsForMaster();
    if (!isHeldUp) stuckSince_ = realTime();
    const bool waits = realTime() - stuckSince_ > patience;
    if (std::exchange(tellsWaiting_, waits) != waits && room) room->waitForMaster(waits);
}

void MasterWatch::masterSwitched(NetworkPlayer&) {
    stuckSince_ = realTime();
    tellsWaiting_ = false;
}

}

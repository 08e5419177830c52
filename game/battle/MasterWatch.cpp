#include "game/battle/MasterWatch.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>

namespace tess {

void MasterWatch::describe(Describe<MasterWatch>& watch) {
    watch.method("MonsterOutlivesHits", &MasterWatch::MonsterOutlivesHits)
        .method("VehicleIsWrecked", &MasterWatch::VehicleIsWrecked);
}

void MasterWatch::created() {
    realtime().listeners.add(*this);
    enteredAt_ = stuckSince_ = wrongedSince_ = realTime();
    const Ref<NetworkRoom> room = realtime().room();
    if (room) places_ = room->maximum();
}
void MasterWatch::destroyed() { realtime().listeners.remove(*this); }

void MasterWatch::update() {
    const Ref<NetworkRoom> room = realtime().room();
    constexpr float moment = 0.5f;    // seconds; monsters and vehicles complain in each frame
    const bool isLed = room && !get<Battle>()->isReconnecting && !realtime().player().isMaster();
    const bool isHeldUp = isLed && (rules().waitsForMaster() || isMapReplaced() || realTime() < hitsIgnoredAt_ + moment);
    const bool isClosed = isLed && isClosedEarly();
    const bool isWronged = isHeldUp || isClosed || (isLed && realTime() < wreckedAt_ + moment);
    if (!isHeldUp) stuckSince_ = realTime();
    if (!isWronged) wrongedSince_ = realTime();
    const bool waits = realTime() - wrongedSince_ > patience;
    if (std::exchange(tellsWaiting_, waits) != waits && room) room->waitForMaster(waits);
    const bool isOneOfTwo = realtime().players().size() == 2;
    const float newsTakes = std::min(patience, static_cast<float>(delays::roundTrip));
    if (isClosed && isOneOfTwo && realTime() > wrongedSince_ + newsTakes) letNewcomersIn();
    if (isHeldUp && isLost())
        object().send("giveUp",
                      Localize::T("Something was wrong with the battle, so you have left it. The next search avoids it."));
}

// Three or more members have chosen another master by then, unless accounts without a game outnumber the players. Others may need
// a long time for a monster or a flag, so only some modes let a player leave a battle that has gone on once.
bool MasterWatch::isLost() const {
    constexpr float arrival = 30;    // seconds
    const bool isSure = stuckSince_ < enteredAt_ + arrival || rules().masterIsQuick() || isMapReplaced();
    return isSure && realTime() > stuckSince_ + 3 * patience;
}

// A changed master could write another map into the room, and newcomers would go there. Without any map, they wouldn't come.
bool MasterWatch::isMapReplaced() {
    const Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
    const Ref<NetworkRoom> room = realtime().room();
    return map && room && !rules().mayMoveOn() && room->properties["m"].as<MapId>(noMapYet) != map->Id;
}

// A changed master could shut everybody else out, and newcomers would play alone in another room.
bool MasterWatch::isClosedEarly() const {
    const Ref<Battle> battle = get<Battle>();
    const Ref<NetworkRoom> room = realtime().room();
    if (!room || !battle->gameTypeController || battle->gameProcess >= Battle::GameProcess::end || rules().mayClose())
        return false;
    return !room->isOpen() || !room->isVisible() || room->maximum() < places_;
}

void MasterWatch::letNewcomersIn() const {
    NetworkRoom& room = *realtime().room();
    room.setOpen(true);
    room.setVisible(true);
    room.setMaximum(std::max(room.maximum(), places_));
}

void MasterWatch::masterSwitched(NetworkPlayer& master) {
    stuckSince_ = wrongedSince_ = realTime();
    tellsWaiting_ = false;
    if (!master.isLocal()) return;
    if (isMapReplaced()) realtime().room()->set({{"m", Tess::OH->tempMap->Id}});
    if (isClosedEarly()) letNewcomersIn();
}

}

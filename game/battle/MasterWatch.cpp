#include "game/battle/MasterWatch.h"

#include "engine/net/Realtime.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/net/RoomsInfo.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"

#include <algorithm>

namespace tess {

namespace {

// The properties by which players choose a room, apart from its map. The master of a clan war writes the clans under "pw".
Table entryOf(const NetworkRoom& room) {
    Table entry{{"squad", room.properties["squad"]}};
    if (typeOfRoom(room.name()) != GameType::clanwar) entry.set("pw", room.properties["pw"]);
    return entry;
}

}

void MasterWatch::describe(Describe<MasterWatch>& watch) {
    watch.method("MonsterOutlivesHits", &MasterWatch::MonsterOutlivesHits)
        .method("VehicleIsWrecked", &MasterWatch::VehicleIsWrecked);
}

void MasterWatch::created() {
    realtime().listeners.add(*this);
    enteredAt_ = stuckSince_ = wrongedSince_ = realTime();
    const Ref<NetworkRoom> room = realtime().room();
    if (!room) return;
    places_ = room->maximum();
    entry_ = entryOf(*room);
}
void MasterWatch::destroyed() { realtime().listeners.remove(*this); }

void MasterWatch::update() {
    const Ref<NetworkRoom> room = realtime().room();
    constexpr float moment = 0.5f;    // seconds; monsters and vehicles complain in each frame
    const bool isLed = room && !get<Battle>()->isReconnecting && !realtime().player().isMaster();
    const bool isHeldUp = isLed && (rules().waitsForMaster() || isMapReplaced() || realTime() < hitsIgnoredAt_ + moment);
    const bool isWronged = isHeldUp || (isLed && (isClosedEarly() || realTime() < wreckedAt_ + moment));
    if (!isHeldUp) stuckSince_ = realTime();
    if (!isWronged) wrongedSince_ = realTime();
    const bool waits = realTime() - wrongedSince_ > patience;
    if (std::exchange(tellsWaiting_, waits) != waits && room) room->waitForMaster(waits);
    if (isHeldUp && standsStill())
        object().send("giveUp", Localize::T("The battle stood still, so you have left it. The next search avoids it."));
}

// Others may need a long time for a monster or a flag, so only some modes let a player leave a battle that has gone on once.
bool MasterWatch::standsStill() const {
    constexpr float arrival = 30;    // seconds
    return realtime().players().size() == 2 && (stuckSince_ < enteredAt_ + arrival || rules().masterIsQuick()) &&
           realTime() > stuckSince_ + 3 * patience;
}

// A changed master could write another map into the room, and newcomers would go there.
bool MasterWatch::isMapReplaced() {
    const Asset<TempMap> map = Tess::OH ? Tess::OH->tempMap : nullptr;
    const Ref<NetworkRoom> room = realtime().room();
    return map && room && !rules().mayMoveOn() && room->properties["m"].as<MapId>(map->Id) != map->Id;
}

// A changed master could shut everybody else out, and newcomers would play alone in another room.
bool MasterWatch::isClosedEarly() const {
    const Ref<Battle> battle = get<Battle>();
    const Ref<NetworkRoom> room = realtime().room();
    if (!room || !battle->gameTypeController || battle->gameProcess >= Battle::GameProcess::end || rules().mayClose())
        return false;
    return !room->isOpen() || !room->isVisible() || room->maximum() < places_ || entryOf(*room) != entry_;
}

void MasterWatch::masterSwitched(NetworkPlayer& master) {
    stuckSince_ = wrongedSince_ = realTime();
    tellsWaiting_ = false;
    if (!master.isLocal()) return;
    NetworkRoom& room = *realtime().room();
    if (isMapReplaced()) room.set({{"m", Tess::OH->tempMap->Id}});
    if (!isClosedEarly()) return;
    room.setOpen(true);
    room.setVisible(true);
    room.setMaximum(std::max(room.maximum(), places_));
    room.set(entry_);
}

}

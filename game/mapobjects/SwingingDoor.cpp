#include "game/mapobjects/SwingingDoor.h"

#include "engine/base/Random.h"
#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/barriers.h"
#include "game/world/mapItems.h"

#include <utility>

namespace tess {

void SwingingDoor::describe(Describe<SwingingDoor>& door) {
    door.field("doorStrength", &SwingingDoor::doorStrength)
        .field("swingTime", &SwingingDoor::swingTime)
        .field("soundOpen", &SwingingDoor::soundOpen)
        .field("soundClose", &SwingingDoor::soundClose)
        .method("Activate", &SwingingDoor::Activate)
        .method("MonsterHit", &SwingingDoor::MonsterHit)
        .method("SystemOpen", &SwingingDoor::SystemOpen)
        .method("ChangeItemState", &SwingingDoor::ChangeItemState);
}

void DoorScript::describe(Describe<DoorScript>& door) {
    door.field("door", &DoorScript::door).method("SetBlock", &DoorScript::SetBlock);
}

void DoorDoubleScript::describe(Describe<DoorDoubleScript>& door) {
    door.field("doorLeft", &DoorDoubleScript::doorLeft).field("doorRight", &DoorDoubleScript::doorRight);
}

void SwingingDoor::created() {
    properties_ = get<ItemPropsScript>();
    createdAt_ = gameTime();
    setEnabled(false);    // until it moves
}

void SwingingDoor::ask(int state) const {
    if (Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->ChangeItemState(properties_->id, state);
}

bool SwingingDoor::isOpen() const { return properties_->state != closed; }

// Bots use every door in their way. An open leaf in their way isn't shut, or they would never get past it.
void SwingingDoor::Activate(const Ref<Pawn>& user) {
    if (!isBlocked_ && user && !isSwinging_ && !(user->bot && isOpen())) push(user->transform().position());
}

void SwingingDoor::MonsterHit(Vector3 monster) {
    if (randomInt(0, doorStrength) == 1) push(monster);
}

void SwingingDoor::push(Vector3 from) {
    if (isOpen()) return ask(closed);
    ask(transform().pointToLocal(from).x > 0 ? openFromRight : openFromLeft);
}

void SwingingDoor::SystemOpen() { ask(openFromRight); }

void SwingingDoor::ChangeItemState(int state) {
    if (state < closed || state > openFromLeft || std::exchange(properties_->state, state) == state) return;
    for (const Leaf& leaf : leaves()) {
        if (leaf.part) loosen(*leaf.part);
    }
    isSwinging_ = true;
    setEnabled(true);
    playAt(*this, state == closed ? soundClose : soundOpen, createdAt_);
}

void SwingingDoor::update() {
    const int state = properties_->state;
    isSwinging_ = false;
    bool isSolid = true;
    for (const Leaf& leaf : leaves()) {
        if (!leaf.part) continue;
        const float yaw =
            moveTowardsAngle(leaf.part->transform().localAngles().y, leaf.yaw[state], 90 / swingTime * frameTime());
        leaf.part->transform().setLocalAngles({0, yaw, 0});
        isSwinging_ |= yaw != leaf.yaw[state];
        isSolid &= !isSwinging_ && settle(*leaf.part);
    }
    if (isSolid) setEnabled(false);
}

}

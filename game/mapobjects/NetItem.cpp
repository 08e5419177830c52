#include "game/mapobjects/NetItem.h"

#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/player/ArmedPawn.h"
#include "game/weapons/MagicItem.h"

namespace tess {

void NetItem::describe(Describe<NetItem>& item) {
    item.field("touched", &NetItem::touched)
        .method("OnTouch", &NetItem::OnTouch)
        .remote("_Touch", &NetItem::_Touch, From::anyone);
}

void NetItem::triggerStayed(Collider& other) { OnTouch(other.object().getInParents<ArmedPawn>()); }

// Who has no use for it leaves it to others.
void NetItem::OnTouch(const Ref<ArmedPawn>& avatar) {
    if (touched || !avatar || avatar->dead || !avatar->runsHere() || avatar->isZombie()) return;
    const Ref<MagicItem> item = get<MagicItem>();
    if (item && item->Use(*avatar)) get<NetworkView>()->call("_Touch", To::all);
}

void NetItem::_Touch(const CallInfo& info) {
    if (touched || !ArmedPawn::mayTake(info, transform().position())) return;
    touched = true;
    object().setActive(false);
    if (get<NetworkView>()->isMine()) realtime().destroy(object());
}

}

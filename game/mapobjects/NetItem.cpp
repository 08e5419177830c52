#include "game/mapobjects/NetItem.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/MagicItem.h"

namespace tess {

void NetItem::describe(Describe<NetItem>& item) {
    item.method("OnTouch", &NetItem::OnTouch).remote("_Touch", &NetItem::_taken, From::anyone);
}

void NetItem::triggerStayed(Collider& other) { OnTouch(other.object().getInParents<ArmedPawn>()); }

// An avatar that can't use the item leaves it to others.
void NetItem::OnTouch(const Ref<ArmedPawn>& avatar) {
    if (!avatar || avatar->dead || !avatar->runsHere() || avatar->isZombie()) return;
    if (const Ref<MagicItem> item = get<MagicItem>(); item && item->helps(*avatar)) ask(*avatar);
}

void NetItem::give(ArmedPawn& avatar) { get<MagicItem>()->Use(avatar); }

}

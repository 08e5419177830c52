/*
 * Hands a gift to the player's own avatar when it enters the trigger. A worn gift is copied onto
 * the avatar; another is copied in front of the place, then either used up at once as an item or
 * told its owner, position and a point ahead.
 */
#include "samples/GiftPlace.h"

#include "engine/physics/Collider.h"
#include "engine/scene/World.h"
#include "game/player/PlayerScript.h"
#include "game/weapons/MagicItem.h"

namespace tess::samples {

void GiftPlace::describe(Describe<GiftPlace>& place) {
    place.field("gift", &GiftPlace::gift).field("isWorn", &GiftPlace::isWorn);
}

void GiftPlace::triggerEntered(Collider& other) {
    // The collider may sit on a part of the avatar, so the script is sought at the root.
    const Ref<PlayerScript> avatar = other.object().root().get<PlayerScript>();
    if (!avatar || !avatar->isOwn()) return;
    if (isWorn) {
        avatar->team = 1;
        copy(gift, avatar->object());
        return;
    }
    const Vector3 place = transform().pointToWorld(forward * 3.f + up);
    Object& made = copy(gift, place);
    if (const Ref<MagicItem> item = made.get<MagicItem>()) {
        item->Use(*avatar, 0);
        destroy(made);
        return;
    }
    made.send("SetParameters", avatar->onlineId);
    made.send("SetParametersPos", place);
    made.send("SetParametersPoint", place + transform().forward());
}

}

#include "game/player/HidePlace.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioClip.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/Hiding.h"
#include "game/player/PlayerScript.h"
#include "game/player/Wounds.h"
#include "game/rules/Battle.h"
#include "game/weapons/PlacedDevice.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>
#include <utility>

namespace tess {

void HidePlace::describe(Describe<HidePlace>& place) {
    place.field("CameraPOS", &HidePlace::CameraPOS)
        .field("exitTransform", &HidePlace::exitTransform)
        .field("animation", &HidePlace::animation)
        .field("lockedSound", &HidePlace::lockedSound)
        .field("lockedExit", &HidePlace::lockedExit)
        .field("minimumY", &HidePlace::minimumY)
        .field("maximumY", &HidePlace::maximumY)
        .field("minimumX", &HidePlace::minimumX)
        .field("maximumX", &HidePlace::maximumX)
        .method("Activate", &HidePlace::Activate)
        .method("ChangeItemState", &HidePlace::ChangeItemState)
        .method("SetLockedExit", &HidePlace::SetLockedExit)
        .method("ApplyDamage", &HidePlace::ApplyDamage);
}

int HidePlace::id() const { return get<ItemPropsScript>()->id; }

// A hidden avatar stands at the seat of its place. So late joiners find the avatar inside without any message.
Ref<PlayerScript> HidePlace::player(const PlayerScript* besides) const {
    if (!Tess::BCS) return {};
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        if (!row.ps || row.ps.get() == besides || !row.ps->isHide || row.ps->dead) continue;
        const Vector3 place = row.ps->runsHere() ? row.ps->transform().position() : row.ps->correctPlayerPos;
        if (seats(place)) return row.ps;
    }
    return {};
}

bool HidePlace::seats(Vector3 position) const {
    constexpr float reach = 0.6f;
    return CameraPOS && glm::distance(position, CameraPOS->transform().position()) < reach;
}

Ref<HidePlace> HidePlace::at(Vector3 seat) {
    for (const Ref<HidePlace>& place : world().all<HidePlace>()) {
        if (place->seats(seat)) return place;
    }
    return {};
}

const Transform& HidePlace::exit() const { return (exitTransform ? exitTransform : CameraPOS)->transform(); }

void HidePlace::clearExit() const {
    constexpr float body = 0.5f, knees = 0.5f, chest = 1.4f;    // radius and heights in metres
    for (const float height : {knees, chest}) {
        for (const Ref<Collider>& part :
             physics::overlapSphere(exit().position() + up * height, body, GameLayerMask::items)) {
            Object* thing = part ? &part->object().root() : nullptr;
            if (thing && thing->get<PlacedDevice>() && thing->get<Pawn>()) thing->send("Remove");
        }
    }
}

void HidePlace::Activate(const Ref<Pawn>& user) {
    if (!user || user->bot) return;
    if (!user->isZombie()) return user->get<Hiding>()->Hide(*this);
    const Ref<ItemPropsScript> item = get<ItemPropsScript>();
    if (item->state == closed && player()) {
        if (lockedSound) Tess::PlayClipAtPoint(lockedSound, transform().position(), 1, 1);
        return;
    }
    if (Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->ChangeItemState(item->id, item->state == closed ? open : closed);
}

void HidePlace::ChangeItemState(int state) {
    static const Name opens = "open", closes = "close";
    if (std::exchange(get<ItemPropsScript>()->state, state) != state && animation)
        animation->play(state == open ? opens : closes);
}

float HidePlace::Clamp(float yaw) const {
    const float ahead = CameraPOS->transform().angles().y;
    return ahead + std::clamp(angleDifference(ahead, yaw), minimumX, maximumX);
}

void HidePlace::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (const Ref<PlayerScript> inside = player()) inside->wounds->ApplyDamage(hit);
}

}

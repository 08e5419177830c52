#include "game/weapons/PlacedDevice.h"

#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/attacks.h"
#include "game/weapons/flights.h"

#include <algorithm>

namespace tess {

void PlacedDevice::describe(Describe<PlacedDevice>& device) {
    device.field("playerId", &PlacedDevice::playerId)
        .field("team", &PlacedDevice::team)
        .method("Vanish", &PlacedDevice::vanish)
        .method("SetOwner", &PlacedDevice::SetOwner)
        .method("StartExplosion", &PlacedDevice::StartExplosion)
        .remote("_SendSetOwner", &PlacedDevice::_SendSetOwner)
        .remote("_StartExplosion", &PlacedDevice::_StartExplosion, From::anyone)
        .remote("_destroyGO", &PlacedDevice::_destroyGO, From::anyone)
        .remote("_destroyMine", &PlacedDevice::_destroyGO, From::anyone);
}

// A changed program can create a device anywhere, and as many as it likes. Such devices do nothing here.
void PlacedDevice::created() {
    const bool isKnown = view().isMine() || view().wasHereFirst();
    if (view().wasHereFirst()) late_ = view().age();
    const Ref<ArmedPawn> placer = isKnown ? nullptr : bringerOf(view(), templateNameOf(*this));
    isPlaced_ = isKnown || placer;
    if (placer) {
        late_ = static_cast<float>(placer->lateness());
        playerId = placer->onlineId;
        team = placer->team;
    }
    if (!isPlaced_) invoke("Vanish", 0);    // once its other components exist
}

// Late joiners get this call from the buffer, so they know friend from foe as well.
void PlacedDevice::SetOwner(const Ref<ArmedPawn>& placer) {
    if (placer && runsHere()) view().call("_SendSetOwner", To::allBuffered, placer->onlineId, placer->team);
}

// Also arrives after the placer's reconnect: his new avatar gets its devices back. A client that has seen him put the device down
// knows its side.
void PlacedDevice::_SendSetOwner(int placer, int side, const CallInfo& info) {
    const Ref<ArmedPawn> avatar = pawnOfSender(placer, info).as<ArmedPawn>();
    if (!avatar) return;
    playerId = placer;
    if (runsHere() || view().wasHereFirst()) team = side;
    if (!runsHere()) return;
    avatar->ownedSpec.push_back(object());
    if (avatar->isOwn()) object().setTag("ThisPlayerItem");
}

// The client that runs the device decides. All other clients ask that client.
void PlacedDevice::StartExplosion() {
    if (startExp) return;
    if (runsHere())
        view().call("_StartExplosion", To::all);
    else
        view().call("_StartExplosion", view().player());
}

void PlacedDevice::_StartExplosion(const CallInfo& info) {
    if (startExp || !isPlaced_) return;
    if (realtime().room() && info.sender != view().player()) {
        if (runsHere() && info.sender && isReachedBy(*info.sender)) StartExplosion();
        return;
    }
    startExp = true;
    goOff();
}

// Members ask for this when the placer is dead. Where all fight together, devices outlive him.
void PlacedDevice::_destroyGO(const CallInfo&) {
    const bool outlives = Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative;
    if (runsHere() && !outlives && isOwnerDead(view())) remove();
}

// True when that member's client runs a foe standing on the device, or a device whose blast reaches it.
bool PlacedDevice::isReachedBy(const NetworkPlayer& player) const {
    constexpr float widestBlast = 6;    // metres
    auto runs = [&](const Component& thing) {
        const Ref<NetworkView> network = thing.get<NetworkView>();
        return network && network->player() == player;
    };
    const std::vector<Ref<Collider>> parts = object().getAllBelow<Collider>();
    auto isNear = [&](Vector3 place) {
        return std::ranges::any_of(parts, [&](const Ref<Collider>& part) {
            return glm::distance(part->nearestPoint(place), place) < delays::copyError;
        });
    };
    for (const Ref<Pawn>& pawn : world().all<Pawn>()) {
        if (runs(*pawn) && !pawn->dead && isFoe(*pawn) && isNear(pawn->transform().position())) return true;
    }
    for (const Ref<PlacedDevice>& other : world().all<PlacedDevice>(true)) {
        if (runs(*other) && glm::distance(other->transform().position(), transform().position()) < widestBlast) return true;
    }
    return false;
}

bool PlacedDevice::isLate() const {
    if (view().wasHereFirst()) return false;
    const Ref<NetworkPlayer> owner = view().player();
    const Ref<Pawn> avatar = owner ? owner->avatar.as<Pawn>() : nullptr;
    return avatar && avatar->dead;
}

Ref<Pawn> PlacedDevice::pawnOf(const Collider& part) { return part.object().getInParents<Pawn>(); }

bool PlacedDevice::isFoe(const Pawn& pawn) const { return !rules().areMates(team, pawn.getTeam()); }

DamageMessage PlacedDevice::hitOf(int16_t weaponType, float damage) const {
    DamageMessage hit;
    hit.damage = runsHere() ? static_cast<int16_t>(damage) : int16_t(0);
    hit.id_killer = playerId;
    hit.weaponType = weaponType;
    hit.team = team;
    return hit;
}

Vector3 PlacedDevice::settle() {
    constexpr float deepest = 50;
    const auto ground = physics::raycast(transform().position() + up * 0.1f, -up, deepest, GameLayerMask::itemsAndSoid);
    if (!ground) return zero;
    transform().setPosition(ground->point);
    return ground->normal;
}

void PlacedDevice::show(const Asset<Template>& picture) const {
    if (picture) copy(picture, transform().position());
}

void PlacedDevice::remove() {
    if (runsHere())
        realtime().destroy(object());
    else
        object().setActive(false);
}

}

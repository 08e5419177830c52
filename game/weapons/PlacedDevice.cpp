#include "game/weapons/PlacedDevice.h"

#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Template.h"
#include "engine/scene/World.h"
#include "game/player/ArmedPawn.h"
#include "game/rules/GameTypeControllerBase.h"

namespace tess {

void PlacedDevice::describe(Describe<PlacedDevice>& device) {
    device.field("playerId", &PlacedDevice::playerId)
        .field("team", &PlacedDevice::team)
        .method("SetOwner", &PlacedDevice::SetOwner)
        .remote("_SendSetOwner", &PlacedDevice::_SendSetOwner);
}

// Late joiners get this call from the buffer, so they know friend from foe as well.
void PlacedDevice::SetOwner(const Ref<ArmedPawn>& placer) {
    if (placer && runsHere()) view().call("_SendSetOwner", To::allBuffered, placer->onlineId, placer->team);
}

void PlacedDevice::_SendSetOwner(int placer, int side, const CallInfo&) {
    playerId = placer;
    team = side;
}

bool PlacedDevice::isPlacerDead() const {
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

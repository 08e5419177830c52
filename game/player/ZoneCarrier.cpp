#include "game/player/ZoneCarrier.h"

#include "engine/net/NetworkView.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/DressScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/AttachedDangerZone.h"

namespace tess {

void ZoneCarrier::describe(Describe<ZoneCarrier>& carrier) {
    carrier.remote("_InstantiateAttachedDangerZone", &ZoneCarrier::_InstantiateAttachedDangerZone)
        .remote("_DestroyAttachedDangerZone", &ZoneCarrier::_DestroyAttachedDangerZone);
}

// Late joiners get this call from the room's buffer. It is the only buffered call of an avatar.
void ZoneCarrier::InstantiateAttachedDangerZone(int16_t index, float delay, bool slowMo, bool attached) {
    if (get<DressScript>()->zone) return;
    get<NetworkView>()->call("_InstantiateAttachedDangerZone", To::allBuffered, index, static_cast<int16_t>(delay * 1000),
                             slowMo, attached);
}

void ZoneCarrier::DestroyAttachedDangerZone(bool attached) {
    if (!get<DressScript>()->zone) return;
    get<NetworkView>()->removeCalls();
    get<NetworkView>()->call("_DestroyAttachedDangerZone", To::all, attached);
}

void ZoneCarrier::_InstantiateAttachedDangerZone(int16_t index, int16_t delay, bool slowMo, bool, const CallInfo&) {
    constexpr int16_t shortest = 500;    // milliseconds, with the best card
    const bool isKnown = Tess::ASS3 && index >= 0 && static_cast<size_t>(index) < Tess::ASS3->SkillInstantiate.size();
    const ArmedPawn& avatar = *get<ArmedPawn>();
    const Ref<DressScript> dress = get<DressScript>();
    if (!isKnown || !dress->SetGas(Tess::ASS3->SkillInstantiate[index],
                                   static_cast<float>(std::max(delay, shortest)) * 0.001f, slowMo, avatar.onlineId))
        return;
    dress->zone->PlayPartical(avatar.isOwn() && !avatar.dead ? 0 : 1);
}

void ZoneCarrier::_DestroyAttachedDangerZone(bool, const CallInfo&) { get<DressScript>()->DestroyZone(); }

}

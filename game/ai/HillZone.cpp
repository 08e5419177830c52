#include "game/ai/HillZone.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

void HillZone::describe(Describe<HillZone>& zone) {
    zone.field("dilayHill", &HillZone::dilayHill)
        .field("hillCount", &HillZone::hillCount)
        .field("timeLive", &HillZone::timeLive)
        .method("DestroyToTimer", &HillZone::DestroyToTimer);
}

void HillZone::start() {
    settle();
    if (runsHere()) invoke("DestroyToTimer", static_cast<float>(timeLive));
}

// Only the client that runs an avatar knows its health, so that client heals it. The others see why it has more.
void HillZone::triggerStayed(Collider& other) {
    const Ref<ArmedPawn> avatar = pawnOf(other).as<ArmedPawn>();
    if (!avatar || avatar->dead) return;
    if (avatar->onlineId != playerId && isFoe(*avatar)) return;
    float& next = nextDamage[avatar->onlineId];
    if (next > gameTime()) return;
    next = gameTime() + dilayHill;
    if (avatar->runsHere())
        avatar->AddHealth(hillCount, 0);
    else
        avatar->seeHealing(hillCount);
}

}

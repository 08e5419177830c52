#include "game/weapons/AttachedDangerZone.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "game/core/gameTypes.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/ArmedPawn.h"

namespace tess {

void AttachedDangerZone::describe(Describe<AttachedDangerZone>& zone) {
    zone.field("delay", &AttachedDangerZone::delay)
        .field("damage", &AttachedDangerZone::damage)
        .field("slowMo", &AttachedDangerZone::slowMo)
        .field("killer_ID", &AttachedDangerZone::killer_ID)
        .field("weaponType", &AttachedDangerZone::weaponType);
}

void AttachedDangerZone::PlayPartical(int type) {
    for (const Ref<ParticleSystem>& smoke : object().getAllBelow<ParticleSystem>()) {
        if (type != 0)
            smoke->play();
        else
            smoke->stop();
    }
}

void AttachedDangerZone::start() { place_ = transform().position(); }

// The avatar of a dead player moves along with those whom he watches. Its poison stays where the avatar fell.
void AttachedDangerZone::lateUpdate() {
    const Ref<ArmedPawn> carrier = object().getInParents<ArmedPawn>();
    if (carrier && carrier->dead) return transform().setPosition(place_);
    transform().setLocalPosition(Vector3(0));
    place_ = transform().position();
}

// Zombies are immune. In game types without zombies the carrier's team mates are. Only zombies and the dead carry a zone, and one
// that has jumped there hurts nobody.
bool AttachedDangerZone::hurts(const ArmedPawn& avatar) const {
    if (avatar.dead || !avatar.runsHere() || avatar.onlineId == killer_ID) return false;
    const Ref<NetworkView> carrier = realtime().view(killer_ID);
    const Ref<ArmedPawn> source = carrier ? carrier->get<ArmedPawn>() : nullptr;
    if (source && (source->hasJumped() || (!source->dead && !source->isZombie()))) return false;
    if (rules().traits().hasZombies) return !avatar.isZombie();
    return !source || !rules().areMates(source->team, avatar.team);
}

void AttachedDangerZone::triggerStayed(Collider& other) {
    const Ref<ArmedPawn> avatar = other.object().getInParents<ArmedPawn>();
    if (!avatar || !hurts(*avatar)) return;
    if (slowMo) avatar->object().send("SetSlowMove");    // lasts for a moment, so each step renews it
    float& next = nextDamage[avatar->onlineId];
    if (gameTime() < next) return;
    next = gameTime() + delay;
    auto dose = make<DamageMessage>();
    dose->damage = damage;
    dose->id_killer = killer_ID;
    dose->weaponType = weaponType;
    dose->damagePos = avatar->transform().position() + up;
    dose->damageDir = up;
    avatar->object().send("ApplyDamage", dose);
}

}

#include "game/weapons/NetGrenadeScript.h"

#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/rules/Pawn.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/attacks.h"
#include "game/weapons/blast.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float farthestCopy = 25;    // metres between a grenade in flight and its copy on a bad line

}

void NetFlashScript::describe(Describe<NetFlashScript>&) {}

void NetGrenadeScript::describe(Describe<NetGrenadeScript>& grenade) {
    grenade.field("detonateTime", &NetGrenadeScript::detonateTime)
        .field("isCollisionActivate", &NetGrenadeScript::isCollisionActivate)
        .field("explosion", &NetGrenadeScript::explosion)
        .field("explosionRadius", &NetGrenadeScript::explosionRadius)
        .method("SetDamageParam", &NetGrenadeScript::SetDamageParam)
        .method("Detonate", &NetGrenadeScript::Detonate)
        .remote("_Throw", &NetGrenadeScript::_Throw)
        .remote("_Explode", &NetGrenadeScript::_Explode);
}

Ref<NetworkView> NetGrenadeScript::view() const { return get<NetworkView>(); }

// The damage has no limit here, since it depends on the item or card.
Hazard::Harm NetGrenadeScript::harm() const {
    constexpr float anything = 32767;
    if (!isThrown_) return {};
    const double wait = isCollisionActivate ? 0 : bornAt_ + detonateTime - steadyTime();
    return {WeaponType::Grenade, anything, explosionRadius + farthestCopy, 0, static_cast<float>(std::max(wait, 0.0))};
}

// Flight

void NetGrenadeScript::created() {
    const bool fliesAlready = view()->wasHereFirst();
    isThrown_ = isBrought(*view());
    bornAt_ = fliesAlready ? steadyTime() - detonateTime : steadyTime();
    if (view()->isMine()) invoke("Detonate", static_cast<float>(detonateTime));
}

void NetGrenadeScript::Throw(Vector3 impulse) { view()->call("_Throw", To::all, impulse); }

void NetGrenadeScript::_Throw(Vector3 impulse, const CallInfo&) { get<RigidBody>()->addImpulse(impulse); }

void NetGrenadeScript::collisionEntered(Collider&) {
    if (isCollisionActivate) Detonate();
}

// Explosion

void NetGrenadeScript::Detonate() {
    cancel("Detonate");
    if (!view()->isMine() || std::exchange(detonated, true)) return;
    const Ref<NetworkPlayer> owner = view()->player();
    const Ref<Pawn> thrower = owner ? owner->avatar.as<Pawn>() : nullptr;
    if (thrower && thrower->dead && failsWithThrower()) return realtime().destroy(object());
    burst(transform().position());
    view()->call("_Explode", To::all, transform().position(), dm->delay, dm->id_killer, static_cast<int16_t>(dm->team));
}

void NetGrenadeScript::burst(Vector3 middle) { explode(middle, {.radius = explosionRadius, .blow = 1000}, *dm); }

void NetGrenadeScript::_Explode(Vector3 position, int16_t delay, int killer, int16_t team, const CallInfo& info) {
    // Another member may send this call for any place, and again and again.
    const bool isNear = isThrown_ && glm::distance(position, transform().position()) < farthestCopy;
    const bool isPossible = view()->isMine() || (!std::exchange(detonated, true) && isNear);
    if (explosion && isPossible && pawnOfSender(killer, info)) {
        // Tells a gas cloud in the picture the thrower and his team.
        auto source = make<DamageMessage>();
        source->id_killer = killer;
        source->team = team;
        source->delay = delay;
        copy(explosion, position).sendDown("SetDamageParam", source);
    }
    object().setActive(false);
    if (view()->isMine()) realtime().destroy(object());
}

// A pawn sees the flash through free air, or past an obstacle right in front of the flash.
void NetFlashScript::burst(Vector3 middle) {
    constexpr float eyes = 1.5f, hiddenUpTo = 0.8f;
    std::vector<Ref<Pawn>> blinded;
    for (const Ref<Collider>& collider : physics::overlapSphere(middle, explosionRadius)) {
        const Ref<Pawn> pawn = collider->object().getInParents<Pawn>();
        if (!pawn || std::ranges::find(blinded, pawn) != blinded.end()) continue;
        blinded.push_back(pawn);
        const Vector3 from = pawn->transform().position() + up * eyes, way = middle - from;
        const auto wall = physics::raycast(from, way, glm::length(way), GameLayerMask::solid);
        if (!wall || wall->distance > hiddenUpTo * glm::length(way)) pawn->object().send("ApplyFlash", middle);
    }
}

bool NetFlashScript::isNear(Vector3 eyes, Vector3 flash, const Ref<NetworkPlayer>& member) {
    constexpr float apart = 5;    // metres that two clients' copies of a flying grenade may be apart
    return std::ranges::any_of(world().all<NetFlashScript>(), [&](const Ref<NetFlashScript>& grenade) {
        return grenade->isThrown() && grenade->get<NetworkView>()->player() == member &&
               glm::distance(grenade->transform().position(), flash) < apart &&
               glm::distance(eyes, flash) < grenade->explosionRadius + apart;
    });
}

}

#include "game/weapons/NetGrenadeScript.h"

#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"
#include "game/player/Pawn.h"

namespace tess {

float blastShare(float distance, float radius) {
    const float way = distance / radius;
    return way <= 0.8f ? 1 : std::max(0.f, 1 - way);
}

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

// The flight

void NetGrenadeScript::created() {
    if (view()->isMine()) invoke("Detonate", static_cast<float>(detonateTime));
}

void NetGrenadeScript::Throw(Vector3 impulse) { view()->call("_Throw", To::all, impulse); }

void NetGrenadeScript::_Throw(Vector3 impulse, const CallInfo&) { get<RigidBody>()->addImpulse(impulse); }

void NetGrenadeScript::collisionEntered(Collider&) {
    if (isCollisionActivate) Detonate();
}

// The end

void NetGrenadeScript::Detonate() {
    cancel("Detonate");
    if (!view()->isMine() || std::exchange(detonated, true)) return;
    const Ref<NetworkPlayer> owner = view()->player();
    const Ref<Pawn> thrower = owner ? owner->avatar.as<Pawn>() : nullptr;
    if (thrower && thrower->dead) return realtime().destroy(object());    // a dud
    hurtAround();
    view()->call("_Explode", To::all, transform().position(), dm->delay, dm->id_killer, static_cast<int16_t>(dm->team));
}

void NetGrenadeScript::hurtAround() {
    const Vector3 middle = transform().position();
    for (const Ref<Collider>& collider : physics::overlapSphere(middle, explosionRadius)) {
        if (!collider) continue;
        Object& thing = collider->object();
        if (Ref<RigidBody> body = collider->body()) body->addExplosion(1000, middle, explosionRadius);
        if (thing.layer() == GameLayer::World || thing.layer() == GameLayer::Bones) continue;
        const float share =
            GameUtils::ExplosionRaycast(middle, collider->bounds().center,
                                        blastShare(glm::distance(collider->nearestPoint(middle), middle), explosionRadius));
        auto hit = make<DamageMessage>(*dm);
        hit->damage = static_cast<int16_t>(static_cast<float>(dm->damage) * share);
        hit->damagePos = collider->bounds().center;
        hit->damageDir = normalized(middle - hit->damagePos);
        if (hit->damage > 0) thing.root().send("ApplyDamage", hit);
    }
}

void NetGrenadeScript::_Explode(Vector3 position, int16_t, int, int16_t, const CallInfo&) {
    if (explosion) copy(explosion, position);
    object().setActive(false);
    if (view()->isMine()) realtime().destroy(object());
}

}

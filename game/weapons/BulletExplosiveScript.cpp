#include "game/weapons/BulletExplosiveScript.h"

#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/rules/Pawn.h"

namespace tess {

void BulletExplosiveScript::describe(Describe<BulletExplosiveScript>& bullet) {
    bullet.field("sparkles", &BulletExplosiveScript::sparkles)
        .field("explosionRadius", &BulletExplosiveScript::explosionRadius);
}

void BulletExplosiveScript::start() {
    const std::optional<RayHit> hit = shootFar(sparkles);
    if (!hit) return;
    burst(hit->point);
    invoke("ForceBackRigidbodies", 0.05f);
}

void BulletExplosiveScript::burst(Vector3 center) {
    const float force = dm->damage != 0 ? static_cast<float>(dm->damage) * 0.01f : 0.5f;
    for (const Ref<Collider>& collider : physics::overlapSphere(center, explosionRadius)) {
        if (!collider) continue;
        Object& thing = collider->object();
        if (dm->damage != 0 && thing.layer() != GameLayer::World && thing.layer() != GameLayer::Bones) {
            float away = glm::distance(center, collider->nearestPoint(center));
            auto part = make<DamageMessage>();
            part->damage = static_cast<int16_t>(std::max(0.f, 1 - away / explosionRadius) * static_cast<float>(dm->damage));
            part->id_killer = dm->id_killer;
            part->weaponType = dm->weaponType;
            part->team = dm->team;
            part->damagePos = center;
            thing.sendUp("ApplyDamage", part);
        }
        if (Ref<RigidBody> body = collider ? collider->body() : nullptr)
            body->addImpulseAt(normalized(thing.transform().position() - center) * force, center);
    }
}

}

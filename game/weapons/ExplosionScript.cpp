#include "game/weapons/ExplosionScript.h"

#include "engine/base/Random.h"
#include "engine/graphics/Light.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"

#include <algorithm>

namespace tess {

void ExplosionScript::describe(Describe<ExplosionScript>& explosion) {
    explosion.field("explosionRadius", &ExplosionScript::explosionRadius)
        .field("force", &ExplosionScript::force)
        .field("light", &ExplosionScript::light)
        .method("DoExplosion", &ExplosionScript::DoExplosion);
}

void ExplosionScript::start() { invoke("DoExplosion", 0.05f); }

void ExplosionScript::update() {
    constexpr float fading = 2.5f;    // a second
    if (light) light->intensity = std::max(0.f, light->intensity - fading * frameTime());
}

void ExplosionScript::DoExplosion() {
    constexpr LayerMask thrown = 0xffff;
    constexpr float shown = 5;    // seconds
    const Vector3 middle = transform().position();
    for (const Ref<Collider>& collider : physics::overlapSphere(middle, explosionRadius, thrown)) {
        const Ref<RigidBody> body = collider->body();
        const Vector3 way = collider->transform().position() - middle;
        const float share = 1 - glm::length(way) / explosionRadius;
        if (body && share > 0) body->addImpulse(normalized(way) * force * share);
    }
    destroy(owner(), shown);
}

void ExplosionTrailScript::describe(Describe<ExplosionTrailScript>& piece) {
    piece.field("speed", &ExplosionTrailScript::speed)
        .field("timeOfLife", &ExplosionTrailScript::timeOfLife)
        .field("gravitation", &ExplosionTrailScript::gravitation);
}

void ExplosionTrailScript::start() {
    startTime = gameTime();
    dir = normalized(dice().inSphere());
}

void ExplosionTrailScript::update() {
    const float left = std::max(0.f, 1 - (gameTime() - startTime) / timeOfLife);
    transform().setPosition(transform().position() + (dir * speed * left - up * gravitation) * frameTime());
}

}

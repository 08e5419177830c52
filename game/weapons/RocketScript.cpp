/*
 * Flies an unguided rocket from launch to impact. SetDamageParam() stores the hit and begins the
 * recorded flight, start() or update() drives the body depending on gravity, and the first
 * collision deals the blast and calls end(). A rocket that hits nothing disappears without an
 * explosion when its time is up.
 */
#include "game/weapons/RocketScript.h"

#include "engine/net/Connection.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/weapons/blast.h"

#include <utility>

namespace tess {

namespace {

constexpr float longestFlight = 10;    // seconds; after that a rocket is far beyond the map

}

void RocketScript::describe(Describe<RocketScript>& rocket) {
    rocket.field("flySpeed", &RocketScript::flySpeed)
        .field("explosionRadius", &RocketScript::explosionRadius)
        .field("isElectro", &RocketScript::isElectro)
        .field("explosion", &RocketScript::explosion)
        .field("rocketView", &RocketScript::rocketView)
        .method("SetDamageParam", &RocketScript::SetDamageParam)
        .method("Ignite", &RocketScript::Ignite);
}

// Ignores the launcher that the rocket leaves.
void RocketScript::created() {
    get<RigidBody>()->setDetectsCollisions(false);
    // At 40 metres a second, the rocket covers 0.4 metres before it can collide.
    invoke("Ignite", 0.01f);
    destroy(owner(), longestFlight);
}

// At close range, the hit can come in the same frame as the shot, so the flight begins at once.
void RocketScript::SetDamageParam(const Asset<DamageMessage>& hit) {
    // The message has to be stored first, because the next line reads the killer from it.
    dm = hit;
    flight_ = beginRocket(*this, dm->id_killer, explosionRadius, transform().forward() * flySpeed);
}

void RocketScript::Ignite() { get<RigidBody>()->setDetectsCollisions(true); }

void RocketScript::start() {
    Ref<RigidBody> body = get<RigidBody>();
    // Multiplying by the mass makes the launch speed independent of it: a mass of 2 gets an
    // impulse of 80 and still leaves at 40 metres a second.
    if (body->usesGravity()) body->addImpulse(transform().forward() * flySpeed * body->mass());
}

void RocketScript::update() {
    if (dead) return;
    if (flight_) flight_->way.add({steadyTime(), transform().position()});
    Ref<RigidBody> body = get<RigidBody>();
    if (!body->usesGravity()) {
        body->moveTo(transform().position() + transform().forward() * flySpeed * frameTime());
        if (rocketView) rocketView->transform().turn({0, 0, 500 * frameTime()});
    } else if (rocketView && glm::length(body->velocity()) > 1) {
        rocketView->transform().setRotation(lookRotation(body->velocity()));
    }
}

void RocketScript::collisionEntered(Collider& other) {
    if (std::exchange(dead, true)) return;
    const Vector3 middle = transform().position();
    // The point of impact closes the recorded path, since update() adds no more points once dead
    // is set.
    if (flight_) flight_->way.add({steadyTime(), middle});
    const Blast blast{.radius = explosionRadius, .fullUntil = 0.7f, .pushWithoutDamage = 1};
    if (isElectro) {
        if (dm->damage != 0) {
            // The hit goes into a copy, because end() still hands the unchanged dm to the
            // explosion.
            auto hit = make<DamageMessage>(*dm);
            hit->damagePos = middle;
            other.object().sendUp("ApplyDamage", hit);
        }
        // The object touched has had its damage, so the blast that follows carries none and only
        // pushes.
        auto push = *dm;
        push.damage = 0;
        explode(middle, blast, push);
    } else {
        explode(middle, blast, *dm);
    }
    end();
}

void RocketScript::end() {
    if (explosion) copy(explosion, transform().position()).send("SetDamageParam", dm);
    leaveSmoke(object());
    object().setActive(false);
    destroy(owner(), 0.1f);
}

}

#include "samples/PhysicsShow.h"

#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"

#include <cmath>
#include <set>

namespace tess::samples {

void Thrower::describe(Describe<Thrower>& thrower) {
    thrower.field("thing", &Thrower::thing).field("speed", &Thrower::speed).method("Throw", &Thrower::Throw);
}

void Thrower::update() {
    if (input::pressed(Key::Mouse0)) Throw();
}

void Thrower::Throw() {
    Vector3 way = transform().forward();
    Object& thrown = copy(thing, transform().position() + way, transform().rotation());
    thrown.get<RigidBody>()->setVelocity(way * speed + up * 2.f);
}

void Bomb::describe(Describe<Bomb>& bomb) {
    bomb.field("effect", &Bomb::effect)
        .field("fuse", &Bomb::fuse)
        .field("strength", &Bomb::strength)
        .field("radius", &Bomb::radius)
        .method("Explode", &Bomb::Explode);
}

void Bomb::collisionEntered(Collider&) {
    if (!isInvoking("Explode")) invoke("Explode", fuse);
}

void Bomb::Explode() {
    Vector3 place = transform().position();
    copy(effect, place);
    auto reached = physics::overlapSphere(place, radius);
    for (const auto& collider : reached) collider->object().sendUp("Fall");
    std::set<Ref<RigidBody>> pushed;    // a body may have several colliders
    for (const auto& collider : reached) {
        if (collider->body() && pushed.insert(collider->body()).second)
            collider->body()->addExplosion(strength, place - up, radius);
    }
    destroy(object());
}

void Dummy::describe(Describe<Dummy>& dummy) { dummy.method("Fall", &Dummy::Fall).method("GetUp", &Dummy::GetUp); }

void Dummy::Fall() {
    get<Ragdoll>()->setRagdolled(true);
    cancel("GetUp");
    invoke("GetUp", 4);
}

void Dummy::GetUp() { get<Ragdoll>()->setRagdolled(false); }

void Elevator::describe(Describe<Elevator>& elevator) {
    elevator.field("height", &Elevator::height).field("period", &Elevator::period);
}

void Elevator::start() { bottom_ = transform().localPosition(); }

void Elevator::fixedUpdate() {
    float part = 0.5f - 0.5f * std::cos(gameTime() / period * 6.2832f);
    transform().setLocalPosition(bottom_ + up * (height * part));
}

void Doormat::describe(Describe<Doormat>& mat) { mat.field("lamp", &Doormat::lamp); }

}

#include "engine/physics/RigidBody.h"

#include "engine/physics/Contacts.h"
#include "engine/physics/Dynamics.h"
#include "engine/physics/Space.h"
#include "engine/physics/obstacles.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess {

void RigidBody::describe(Describe<RigidBody>& body) {
    body.property("mass", &RigidBody::mass, &RigidBody::setMass)
        .property("kinematic", &RigidBody::isKinematic, &RigidBody::setKinematic)
        .property("gravity", &RigidBody::usesGravity, &RigidBody::setUsesGravity)
        .property("detectCollisions", &RigidBody::detectsCollisions, &RigidBody::setDetectsCollisions)
        .property("friction", &RigidBody::friction, &RigidBody::setFriction)
        .property("bounciness", &RigidBody::bounciness, &RigidBody::setBounciness)
        .property("drag", &RigidBody::drag, &RigidBody::setDrag)
        .property("centerOfMass", &RigidBody::givenCenter, &RigidBody::setCenterOfMass)
        .field("letsOut", &RigidBody::letsOut);
}

RigidBody::RigidBody() : givenCenter_(NAN), parts_(std::make_unique<Parts>()) {
    setFriction(friction_);
    setDrag(drag_);
}

RigidBody::~RigidBody() = default;

void RigidBody::enabled() {
    Dynamics::get().add(*this);
    transform().watch(*this);
    adoptColliders();
}

void RigidBody::disabled() {
    adoptColliders();
    transform().unwatch(*this);
    Dynamics::get().remove(*this);
}

void RigidBody::parentChanged() {
    if (!isLive()) return;
    Dynamics::get().remove(*this);
    Dynamics::get().add(*this);
}

void RigidBody::poseChanged(Object&) { parts_->poseStale = true; }

// Colliders look for their body again, since this one has come or gone.
void RigidBody::adoptColliders() {
    for (const Ref<Collider>& collider : object().getAllBelow<Collider>(true)) collider->findBody();
}

// Settings

void RigidBody::setMass(float mass) {
    mass_ = std::max(mass, 1e-3f);
    Dynamics::get().setMass(*this);
}

void RigidBody::setKinematic(bool kinematic) {
    if (kinematic == kinematic_) return;
    kinematic_ = kinematic;
    if (!isLive()) return;
    Dynamics::get().remove(*this);
    Dynamics::get().add(*this);
}

void RigidBody::setUsesGravity(bool on) {
    gravity_ = on;
    if (isLive()) Dynamics::get().setGravity(*this);
    wake();
}

void RigidBody::setDetectsCollisions(bool on) {
    collides_ = on;
    wake();
}

void RigidBody::setFriction(float friction) {
    friction_ = friction;
    parts_->body.setFriction(friction);
}

void RigidBody::setBounciness(float bounciness) {
    bounciness_ = bounciness;
    parts_->body.setRestitution(bounciness);
}

void RigidBody::setDrag(float drag) {
    drag_ = clamp01(drag);
    parts_->body.setDamping(drag_, drag_);
}

void RigidBody::setCenterOfMass(Vector3 center) {
    givenCenter_ = center;
    parts_->formStale = true;
}

Vector3 RigidBody::centerOfMass() const {
    Dynamics::get().refresh(const_cast<RigidBody&>(*this));
    return parts_->center;
}

// Motion

Vector3 RigidBody::velocity() const { return fromBullet(parts_->body.getLinearVelocity()); }
Vector3 RigidBody::angularVelocity() const { return fromBullet(parts_->body.getAngularVelocity()); }

void RigidBody::setVelocity(Vector3 velocity) {
    wake();
    parts_->body.setLinearVelocity(toBullet(velocity));
}

void RigidBody::setAngularVelocity(Vector3 velocity) {
    wake();
    parts_->body.setAngularVelocity(toBullet(velocity));
}

// The arm begins at the centre of mass as it is shown, since the caller sees the point from there.
btVector3 RigidBody::Parts::armTo(Vector3 point, const RigidBody& body) const {
    const Transform& transform = body.transform();
    return toBullet(point - transform.position() - transform.rotation() * center);
}

void RigidBody::addForce(Vector3 force) {
    wake();
    parts_->body.applyCentralForce(toBullet(force));
}

void RigidBody::addForceAt(Vector3 force, Vector3 point) {
    wake();
    parts_->body.applyForce(toBullet(force), parts_->armTo(point, *this));
}

void RigidBody::addImpulse(Vector3 impulse) {
    wake();
    parts_->body.applyCentralImpulse(toBullet(impulse));
}

void RigidBody::addImpulseAt(Vector3 impulse, Vector3 point) {
    wake();
    parts_->body.applyImpulse(toBullet(impulse), parts_->armTo(point, *this));
}

void RigidBody::addExplosion(float strength, Vector3 center, float radius) {
    wake();
    Vector3 way = -fromBullet(parts_->armTo(center, *this));
    float distance = glm::length(way);
    if (distance < radius) addForce((distance > 1e-3f ? way / distance : up) * (strength * (1 - distance / radius)));
}

void RigidBody::moveTo(Vector3 position) {
    Vector3 start = transform().position(), way = position - start;
    float part = 1;
    Ref<Collider> mine, other;
    static Obstacles obstacles;
    for (Collider* collider : isLive() && collides_ ? colliders_ : std::vector<Collider*>()) {
        Space::get().refresh();
        const Solid& solid = *collider->solid_;
        if (!solid.shape || collider->isTrigger()) continue;
        Capsule core = solid.shape->core(solid.place);
        obstacles.gather(Reach(core, way), object(), 0);
        // Like a ray, it passes what it starts in.
        std::erase_if(obstacles.all, [&](const Obstacle& obstacle) {
            return !obstacle.isTriangle() && gapBetween(core, obstacle).width < -core.radius;
        });
        auto touch = sweep(core, way, obstacles.all);
        if (!touch || touch->part >= part) continue;
        part = touch->part;
        mine = collider;
        other = obstacles.owners[touch->obstacle->owner];
    }
    if (mine) Contacts::get().collide(*mine, *other);
    transform().setPosition(start + way * part);
}

void RigidBody::sleep() {
    parts_->body.setLinearVelocity({0, 0, 0});
    parts_->body.setAngularVelocity({0, 0, 0});
    parts_->body.forceActivationState(ISLAND_SLEEPING);
}

// Also takes over the values that were set since the last step, so that the next impulse works on them.
void RigidBody::wake() {
    if (!isLive()) return;
    Dynamics::get().refresh(*this);
    parts_->body.activate(true);
}

bool RigidBody::isAsleep() const { return !parts_->body.isActive(); }

}

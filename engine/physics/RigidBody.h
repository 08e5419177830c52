#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

#include <memory>
#include <vector>

namespace tess {

class Collider;

// Lets forces move its object, together with all colliders on it and below it up to the next RigidBody. Setting the pose
// of the object puts the body there, whatever is in between.
class RigidBody : public Component, private PoseWatcher {
    COMPONENT(RigidBody, Component)

public:
    bool letsOut = false;    // doesn't hold a character that it was pushed over

    RigidBody();
    ~RigidBody() override;

    float mass() const { return mass_; }    // kilograms
    void setMass(float mass);
    bool isKinematic() const { return kinematic_; }    // pushes others and is moved by its transform alone
    void setKinematic(bool kinematic);
    bool usesGravity() const { return gravity_; }
    void setUsesGravity(bool on);
    bool detectsCollisions() const { return collides_; }    // without, it passes everything and raises no contacts
    void setDetectsCollisions(bool on);
    float friction() const { return friction_; }
    void setFriction(float friction);
    float bounciness() const { return bounciness_; }    // part of the speed that is left after a hit
    void setBounciness(float bounciness);
    float drag() const { return drag_; }    // part of the speed that is lost in a second, also of the spin
    void setDrag(float drag);
    Vector3 centerOfMass() const;    // in the object; by itself it is the middle of the colliders
    void setCenterOfMass(Vector3 center);

    // Metres and radians a second.
    Vector3 velocity() const;
    void setVelocity(Vector3 velocity);
    Vector3 angularVelocity() const;
    void setAngularVelocity(Vector3 velocity);

    // Forces in newtons act for one physics step, impulses at once.
    void addForce(Vector3 force);
    void addForceAt(Vector3 force, Vector3 point);
    void addImpulse(Vector3 impulse);
    void addImpulseAt(Vector3 impulse, Vector3 point);
    // A force of this strength away from the centre, which falls linearly to nothing at the radius.
    void addExplosion(float strength, Vector3 center, float radius);

    // Moves it in a straight line up to the first solid thing in its way, which it then collides with.
    void moveTo(Vector3 position);

    void sleep();
    void wake();
    bool isAsleep() const;

protected:
    void enabled() override;
    void disabled() override;
    void parentChanged() override;

private:
    friend class BodyJoint;
    friend class Collider;
    friend class Dynamics;
    friend class Wheel;
    struct Parts;
    void poseChanged(Object& object) override;
    void adoptColliders();
    Vector3 givenCenter() const { return givenCenter_; }

    float mass_ = 1;
    float friction_ = 0.6f;
    float bounciness_ = 0;
    float drag_ = 0.05f;
    bool kinematic_ = false;
    bool gravity_ = true;
    bool collides_ = true;
    Vector3 givenCenter_;    // not a number: by itself
    std::vector<Collider*> colliders_;
    std::unique_ptr<Parts> parts_;
};

}

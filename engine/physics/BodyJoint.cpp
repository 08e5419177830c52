#include "engine/physics/BodyJoint.h"

#include "engine/physics/Dynamics.h"
#include "engine/scene/Object.h"

namespace tess {

struct BodyJoint::Link {
    Link(btRigidBody& first, btRigidBody& second, const btTransform& inFirst, const btTransform& inSecond)
        : constraint(first, second, inFirst, inSecond, RO_XYZ) {}
    btGeneric6DofSpring2Constraint constraint;
};

void BodyJoint::describe(Describe<BodyJoint>& joint) {
    joint.field("to", &BodyJoint::to)
        .field("anchor", &BodyJoint::anchor)
        .field("low", &BodyJoint::low)
        .field("high", &BodyJoint::high);
}

BodyJoint::BodyJoint() = default;
BodyJoint::~BodyJoint() = default;

void BodyJoint::enabled() {
    second_ = get<RigidBody>();
    first_ = to ? to : object().parent() ? object().parent()->getInParents<RigidBody>() : nullptr;
    if (!first_ || !second_) throw std::logic_error("a joint needs a body on its object and another one to be tied to");
    if (!restKnown_) {
        restKnown_ = true;
        Quaternion back = glm::inverse(first_->transform().rotation());
        restPosition_ = back * (transform().position() - first_->transform().position());
        restRotation_ = back * transform().rotation();
    }
    Dynamics::get().add(*this);
}

void BodyJoint::disabled() {
    unlink();
    Dynamics::get().remove(*this);
}

void BodyJoint::refresh() {
    bool wanted =
        first_ && second_ && first_->isLive() && second_->isLive() && !(first_->isKinematic() && second_->isKinematic());
    if (wanted == bool(link_)) return;
    if (!wanted) return unlink();

    auto frame = [](const RigidBody& body, Vector3 point, Quaternion rotation) {
        return btTransform(toBullet(rotation), toBullet(point - body.centerOfMass()));
    };
    Vector3 point = anchor * transform().scale();
    link_ = std::make_unique<Link>(first_->parts_->body, second_->parts_->body,
                                   frame(*first_, restPosition_ + restRotation_ * point, restRotation_),
                                   frame(*second_, point, noRotation));
    link_->constraint.setAngularLowerLimit(toBullet(glm::radians(-high)));    // the library counts the other way round
    link_->constraint.setAngularUpperLimit(toBullet(glm::radians(-low)));
    Dynamics::get().world().addConstraint(&link_->constraint, true);

    // All bodies that are joined have one number, and those don't collide.
    static int figures = 0;
    btRigidBody &first = first_->parts_->body, &second = second_->parts_->body;
    if (first.getUserIndex2() < 0) first.setUserIndex2(figures++);
    second.setUserIndex2(first.getUserIndex2());
}

void BodyJoint::unlink() {
    if (!link_) return;
    Dynamics::get().world().removeConstraint(&link_->constraint);
    link_->constraint.getRigidBodyB().setUserIndex2(-1);
    link_.reset();
}

}

#pragma once

#include "engine/physics/RigidBody.h"

namespace tess {

// Ties the body of its object to another one. They keep together at the anchor and turn against each other within limits:
// degrees about the object's own axes, counted from the pose in which the joint came into the scene.
class BodyJoint : public Component {
    COMPONENT(BodyJoint, Component)

public:
    BodyJoint();
    ~BodyJoint() override;

    Ref<RigidBody> to;    // none: the nearest one above
    Vector3 anchor{0};    // in the object
    Vector3 low{-30}, high{30};

protected:
    void enabled() override;
    void disabled() override;

private:
    friend class Dynamics;
    struct Link;
    void refresh();    // links them while forces move one of them
    void unlink();

    Ref<RigidBody> first_, second_;
    bool restKnown_ = false;
    Vector3 restPosition_{0};    // of the object, seen from the other body's one
    Quaternion restRotation_ = noRotation;
    std::unique_ptr<Link> link_;
};

}

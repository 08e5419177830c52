#pragma once

#include "engine/scene/Component.h"
#include "engine/scene/Transform.h"

#include <memory>
#include <vector>

namespace tess {

class RigidBody;
class Shape;
struct Solid;

// Gives its object a form that others run into or, as a trigger, only notice. Several on one object are normal. They
// belong to the nearest RigidBody on the object or above it.
class Collider : public Component, private PoseWatcher {
    COMPONENT(Collider, Component)

public:
    Collider();
    ~Collider() override;

    bool contactsOnly = false;    // raises contacts, and no query reports it

    bool isTrigger() const { return trigger_; }
    void setTrigger(bool on);

    // Along the world's axes, at the pose that is set now.
    Bounds bounds() const;
    Vector3 nearestPoint(Vector3 point) const { return bounds().nearest(point); }    // of the bounds

    Ref<RigidBody> body() const { return body_; }
    virtual bool partsGently() const { return false; }    // from characters that overlap it, as they do among themselves

    // Its form in the world, three corners for each triangle; a round one gives the box around it. Also when it isn't alive,
    // for what is baked.
    std::vector<Vector3> triangles() const;

protected:
    void enabled() override;
    void disabled() override;
    void parentChanged() override;
    void formChanged();    // a field that the shape depends on

    // Its shape at this scale, and where the shape's centre lies in the object.
    virtual std::unique_ptr<Shape> makeShape(Vector3 scale) const = 0;
    virtual Vector3 shapeCenter() const { return Vector3(0); }
    virtual Quaternion shapeRotation() const { return noRotation; }
    virtual bool movesByItself() const { return false; }

private:
    friend class Dynamics;
    friend class RigidBody;
    friend class Space;
    friend struct Solid;
    void poseChanged(Object& object) override;
    void findBody();

    bool trigger_ = false;
    Ref<RigidBody> body_;
    std::unique_ptr<Solid> solid_;    // while it is live
};

}

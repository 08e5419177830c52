#pragma once

#include "engine/physics/Collider.h"

namespace tess {

// The sides on which a character's last move met something.
struct MoveFlags {
    bool sides = false;
    bool below = false;
};

// An upright capsule that walks through the world: it slides along walls, climbs steps and slopes and pushes bodies that
// are not too heavy. Setting the pose of its object puts it there, whatever is in between; the next move starts there.
class CharacterController : public Collider {
    COMPONENT(CharacterController, Collider)

public:
    float skinWidth = 0.02f;     // the distance it keeps from everything
    float stepHeight = 0.55f;    // metres that it walks up and down without a jump
    float steepest = 60;         // degrees of the steepest ground it stands on

    bool partsGently() const override { return true; }

    float height() const { return height_; }    // from tip to tip
    float radius() const { return radius_; }
    Vector3 center() const { return center_; }
    // A character without room to grow stays low until there is room.
    void setHeight(float height);
    void setRadius(float radius);
    void setCenter(Vector3 center);
    bool detectsCollisions() const { return collides_; }    // whether queries, triggers and others' moves find it
    void setDetectsCollisions(bool on);

    MoveFlags move(Vector3 way);
    MoveFlags flags() const { return flags_; }
    bool isGrounded() const { return flags_.below; }
    Vector3 velocity() const { return velocity_; }    // how far the last move came, by the time of that frame

protected:
    void enabled() override;
    void disabled() override;
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;
    Vector3 shapeCenter() const override { return center_; }
    bool movesByItself() const override { return true; }

private:
    void push(RigidBody& body, Vector3 way, Vector3 normal) const;

    float height_ = 1.8f;
    float radius_ = 0.35f;
    Vector3 center_{0, 0.92f, 0};
    bool collides_ = true;
    float room_ = 0;    // the height that the last move had
    MoveFlags flags_;
    Vector3 velocity_{0};
};

}

#pragma once

#include "engine/physics/Collider.h"

namespace tess {

enum class Axis { x, y, z };
inline EnumNames enumNames(Axis) { return {{"x", 0}, {"y", 1}, {"z", 2}}; }

// A tube with round ends; the height counts from tip to tip.
class CapsuleCollider : public Collider {
    COMPONENT(CapsuleCollider, Collider)

public:
    bool yields = false;    // characters and this capsule part gently where they overlap, as characters do among themselves
    bool partsGently() const override { return yields; }

    Vector3 center() const { return center_; }
    float radius() const { return radius_; }
    float height() const { return height_; }
    Axis axis() const { return axis_; }
    void setCenter(Vector3 center);
    void setRadius(float radius);
    void setHeight(float height);
    void setAxis(Axis axis);

protected:
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;
    Vector3 shapeCenter() const override { return center_; }
    Quaternion shapeRotation() const override;

private:
    Vector3 center_{0};
    float radius_ = 0.5f;
    float height_ = 2;
    Axis axis_ = Axis::y;
};

}

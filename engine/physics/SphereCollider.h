#pragma once

#include "engine/physics/Collider.h"

namespace tess {

class SphereCollider : public Collider {
    COMPONENT(SphereCollider, Collider)

public:
    Vector3 center() const { return center_; }
    float radius() const { return radius_; }
    void setCenter(Vector3 center);
    void setRadius(float radius);

protected:
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;
    Vector3 shapeCenter() const override { return center_; }

private:
    Vector3 center_{0};
    float radius_ = 0.5f;
};

}

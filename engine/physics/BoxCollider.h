#pragma once

#include "engine/physics/Collider.h"

namespace tess {

class BoxCollider : public Collider {
    COMPONENT(BoxCollider, Collider)

public:
    Vector3 center() const { return center_; }
    Vector3 size() const { return size_; }
    void setCenter(Vector3 center);
    void setSize(Vector3 size);

protected:
    std::unique_ptr<Shape> makeShape(Vector3 scale) const override;
    Vector3 shapeCenter() const override { return center_; }

private:
    Vector3 center_{0};
    Vector3 size_{1};
};

}

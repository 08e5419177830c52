#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// A band through two or more points: laser beams, the way of a bullet, lightning. The material's texture runs from the first
// point to the last, repeated by the material's scale.
class LineRenderer : public Renderer {
    COMPONENT(LineRenderer, Renderer)

public:
    List<Vector3> points{zero, forward};
    bool isCarried = false;         // the points are relative to the object; otherwise they are in the world
    Vector2 width{0.05f, 0.05f};    // at both ends
    List<Color> colors;             // from the first point to the last

    void setPoint(size_t index, Vector3 point) { points[index] = point; }

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

private:
    Vector3 inWorld(Vector3 point) const;
    mutable Batch batch_;
};

}

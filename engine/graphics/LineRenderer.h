#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// A band through two points or more: laser beams, the way of a bullet, lightning. A texture in its material runs once from
// the first point to the last, times the material's scale.
class LineRenderer : public Renderer {
    COMPONENT(LineRenderer, Renderer)

public:
    List<Vector3> points{zero, forward};
    bool isCarried = false;       // the points are seen from the object; else they are in the world
    Vector2 width{0.05f, 0.05f};  // at both ends
    List<Color> colors;           // from the first point to the last

    void setPoint(size_t index, Vector3 point) { points[index] = point; }

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

private:
    Vector3 inWorld(Vector3 point) const;
    mutable Batch batch_;
};

}

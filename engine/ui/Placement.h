#pragma once

#include "engine/scene/Object.h"

namespace tess {

// The place of a widget on the plane of a panel.
struct Placement {
    Vector2 x{1, 0}, y{0, 1};    // one unit to the right and up
    Vector2 origin{0};

    Vector2 operator()(Vector2 point) const { return origin + x * point.x + y * point.y; }
    Placement operator*(const Placement& inner) const {
        return {x * inner.x.x + y * inner.x.y, x * inner.y.x + y * inner.y.y, (*this)(inner.origin)};
    }
    Placement inverse() const;
    bool isPlain() const { return x == Vector2(1, 0) && y == Vector2(0, 1); }    // neither turned nor scaled
    Rect boxOf(const Rect& rect) const;                                          // around the turned rectangle

    static Placement of(const Transform& pose);    // within the parent
    // From the space of an object below `ancestor` to its space. Equal poses give exactly equal results.
    static Placement below(const Object& ancestor, const Object& object);
};

}

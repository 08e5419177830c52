#pragma once

#include "game/world/Cell.h"

namespace tess::builder {

// The place of a part of a map: mirrored from left to right, then turned about the vertical axis, then moved.
struct Placement {
    Cell offset{0};
    int quarters = 0;    // to the right
    bool isMirrored = false;

    Cell apply(Cell cell) const { return offset + turned(cell); }
    Vector3 apply(Vector3 point) const;
    float applyYaw(float degrees) const { return (isMirrored ? -degrees : degrees) + 90.f * float(quarters); }
    // The shape that a cube has in its new place; −1 when there is none that looks like it.
    int applyShape(int shape) const;

    Placement within(const Placement& outer) const;

private:
    Cell turned(Cell cell) const;
};

// The sides +z −z +x −x, as maps name them.
enum class Compass { north, south, east, west };

}

/*
 * Mirrors, turns and moves cells and points, and finds the cube shape that looks like a turned one
 * by comparing corners. Cells and points go through the same steps, so both must change together.
 * With a mirror and one quarter, (2, 0, 3) becomes (−2, 0, 3) and then (3, 0, 2).
 */
#include "tools/builder/map/Placement.h"

#include "game/world/shapes/CubeShape.h"

#include <array>
#include <set>
#include <tuple>

namespace tess::builder {

namespace {

// The corners of a shape, in hundredths.
using Corners = std::set<std::tuple<int, int, int>>;

Corners cornersOf(int shape, const Placement& placement) {
    Corners corners;
    for (const ShapePart& part : CubeShape::of(shape).parts) {
        for (Vector3 point : part.points) {
            Vector3 at = glm::round(placement.apply(point) * 100.f);
            corners.emplace(int(at.x), int(at.y), int(at.z));
        }
    }
    return corners;
}

}

Cell Placement::turned(Cell cell) const {
    if (isMirrored) cell.x = -cell.x;
    for (int i = 0; i < quarters; ++i) cell = {cell.z, cell.y, -cell.x};
    return cell;
}

Vector3 Placement::apply(Vector3 point) const {
    if (isMirrored) point.x = -point.x;
    for (int i = 0; i < quarters; ++i) point = {point.z, point.y, -point.x};
    return point + Vector3(offset);
}

int Placement::applyShape(int shape) const {
    if (shape == 0 || (!quarters && !isMirrored)) return shape;
    const Placement inPlace{Cell(0), quarters, isMirrored};
    // Both sides are without an offset, and hundredths absorb the small errors of turning, so
    // equal shapes compare equal.
    Corners wanted = cornersOf(shape, inPlace);
    for (int other = 1; other < CubeShape::count; ++other) {
        if (cornersOf(other, {}) == wanted) return other;
    }
    return -1;
}

Placement Placement::within(const Placement& outer) const {
    // A turn to the right is one to the left in a mirror.
    int turn = outer.isMirrored ? 4 - quarters : quarters;
    // A quarter inside a mirrored outer quarter gives 4 − 1 + 1 = 4, which is no turn.
    return {outer.apply(offset), (turn + outer.quarters) % 4, isMirrored != outer.isMirrored};
}

}

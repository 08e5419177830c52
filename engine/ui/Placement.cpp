/*
 * Flattens object poses into two axes and an origin, chains them from an object up to an ancestor,
 * and inverts them or boxes what they map.
 */
#include "engine/ui/Placement.h"

namespace tess {

Placement Placement::of(const Transform& pose) {
    const Vector3 scale = pose.localScale();
    const Quaternion rotation = pose.localRotation();
    Placement place;
    place.origin = pose.localPosition();
    // Without a rotation the cross terms stay exactly 0, as isPlain() needs with its exact
    // comparison.
    if (rotation == noRotation) {
        place.x.x = scale.x;
        place.y.y = scale.y;
    } else {
        place.x = rotation * Vector3(scale.x, 0, 0);
        place.y = rotation * Vector3(0, scale.y, 0);
    }
    return place;
}

Placement Placement::below(const Object& ancestor, const Object& object) {
    if (&object == &ancestor) return {};
    Placement place = of(object.transform());
    for (const Object* next = object.parent(); next && next != &ancestor; next = next->parent())
        place = of(next->transform()) * place;
    return place;
}

Placement Placement::inverse() const {
    float size = x.x * y.y - x.y * y.x;
    // A zero scale has no inverse; the result then maps every point to 0.
    if (size == 0) return {{0, 0}, {0, 0}, {0, 0}};
    Placement back{{y.y / size, -x.y / size}, {-y.x / size, x.x / size}, {0, 0}};
    // The origin of back is still 0 here, so this applies only its axes.
    back.origin = -back(origin);
    return back;
}

Rect Placement::boxOf(const Rect& rect) const {
    const Vector2 corner = (*this)({rect.x, rect.y}), along = x * rect.width, across = y * rect.height;
    // Mirrored axes count too: along = (-10, 0) lowers low.x by 10 and leaves high.x.
    const Vector2 low = corner + glm::min(along, Vector2(0)) + glm::min(across, Vector2(0));
    const Vector2 high = corner + glm::max(along, Vector2(0)) + glm::max(across, Vector2(0));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}

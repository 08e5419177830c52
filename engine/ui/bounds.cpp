#include "engine/ui/bounds.h"

#include "engine/ui/Widget.h"

namespace tess {

Bounds bounds(const Object& node, const Object& relativeTo, bool activeOnly) {
    const bool isBelow = node.isBelow(relativeTo);
    const Matrix4 toSpace = isBelow ? Matrix4(1) : relativeTo.transform().inverseMatrix();
    Bounds all;
    bool any = false;
    auto add = [&](const Bounds& more) {
        all = any ? Bounds::between(glm::min(all.min(), more.min()), glm::max(all.max(), more.max())) : more;
        any = true;
    };
    for (const Ref<Widget>& widget : node.getAllBelow<Widget>(!activeOnly)) {
        if (!widget->isEnabled()) continue;
        Rect rect = widget->rect();
        if (isBelow) {    // without the rounding of the way through the world
            Rect box = Placement::below(relativeTo, widget->object()).boxOf(rect);
            add(Bounds::between({box.x, box.y, 0}, {box.x + box.width, box.y + box.height, 0}));
            continue;
        }
        Matrix4 matrix = toSpace * widget->transform().matrix();
        for (Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 0), Vector2(1, 1)}) {
            Vector3 point(matrix * Vector4(rect.x + corner.x * rect.width, rect.y + corner.y * rect.height, 0, 1));
            add({point, zero});
        }
    }
    return all;
}

}

#include "engine/graphics/LineRenderer.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/ribbon.h"

namespace tess {

void LineRenderer::describe(Describe<LineRenderer>& line) {
    line.field("points", &LineRenderer::points)
        .field("isCarried", &LineRenderer::isCarried)
        .field("width", &LineRenderer::width)
        .field("colors", &LineRenderer::colors);
}

Vector3 LineRenderer::inWorld(Vector3 point) const { return isCarried ? transform().pointToWorld(point) : point; }

Bounds LineRenderer::bounds() const {
    if (points.empty()) return {transform().position(), zero};
    Vector3 low = inWorld(points[0]), high = low;
    for (Vector3 point : points) {
        low = glm::min(low, inWorld(point));
        high = glm::max(high, inWorld(point));
    }
    Bounds bounds = Bounds::between(low, high);
    bounds.size += std::max(width.x, width.y);
    return bounds;
}

void LineRenderer::collect(DrawList& list) const {
    std::vector<RibbonPoint> ribbon;
    for (size_t i = 0; i < points.size(); ++i) {
        float t = static_cast<float>(i) / static_cast<float>(std::max<size_t>(points.size() - 1, 1));
        ribbon.push_back({inWorld(points[i]), lerp(width.x, width.y, t), colorAt(colors, t)});
    }
    batch_.clear();
    addRibbon(batch_, list.view, ribbon);
    list.add(batch_, Matrix4(1), 0, sharedMaterial().get());
}

}

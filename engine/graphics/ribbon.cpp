/*
 * Builds flat geometry that is turned to the camera, either from two directions or as a band of
 * vertex pairs along a line of points, and blends evenly spread colours.
 */
#include "engine/graphics/ribbon.h"

namespace tess {

Facing::Facing(const View& view) {
    right = normalized(glm::cross(tess::up, view.forward));
    if (right == zero) right = tess::right;    // the way leads straight up or down
    up = glm::cross(view.forward, right);
}

void addRibbon(Batch& batch, const View& view, std::span<const RibbonPoint> points) {
    if (points.size() < 2) return;
    float length = 0;
    for (size_t i = 1; i < points.size(); ++i) length += glm::distance(points[i - 1].position, points[i].position);
    // Points that all coincide would make the texture places below divide by zero.
    if (length <= 0) return;

    std::vector<BatchVertex> vertices;
    std::vector<uint32_t> triangles;
    vertices.reserve(points.size() * 2);
    float way = 0;
    for (size_t i = 0; i < points.size(); ++i) {
        const RibbonPoint& point = points[i];
        const Vector3 before = points[i > 0 ? i - 1 : 0].position,
                      after = points[std::min(i + 1, points.size() - 1)].position;
        if (i > 0) way += glm::distance(before, point.position);
        // At right angles to both the band's course and the line of sight. The ends have one
        // neighbour and use themselves as the other.
        Vector3 side = normalized(glm::cross(after - before, point.position - view.position)) * (point.width / 2);
        Color32 color = toBytes(point.color);
        vertices.push_back({point.position + side, {way / length, 1}, color});
        vertices.push_back({point.position - side, {way / length, 0}, color});
        if (i == 0) continue;
        auto corner = static_cast<uint32_t>(i * 2);
        // Joins the last pair to this one: point 1 gives 0, 1, 2 and 2, 1, 3.
        triangles.insert(triangles.end(), {corner - 2, corner - 1, corner, corner, corner - 1, corner + 1});
    }
    batch.add(vertices, triangles);
}

Color colorAt(std::span<const Color> colors, float t) {
    if (colors.empty()) return {};
    // With three colours, t 0.75 gives place 1.5, halfway between the second and third.
    float place = clamp01(t) * static_cast<float>(colors.size() - 1);
    auto first = static_cast<size_t>(place);
    return lerp(colors[first], colors[std::min(first + 1, colors.size() - 1)], place - static_cast<float>(first));
}

}

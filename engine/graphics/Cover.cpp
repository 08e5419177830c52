/*
 * Finds large flat rectangles in meshes of cubes and uses them to tell which boxes a view can't
 * see. wallsOf() gathers triangles by plane, adds up how much of each square metre they fill, and
 * joins full squares into walls. For each view, begin() comes first, then add() draws the walls
 * into a small picture of nearness, and then hides() compares boxes with it. Doubtful cases lean
 * towards visible: walls that look small are left out, and boxes close to the eye are not hidden.
 */
#include "engine/graphics/Cover.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

namespace tess {

namespace {

// Metres. Cameras cut off what is nearer to the eye, so it hides nothing.
constexpr float nearest = 0.2f;
constexpr float hair = 0.01f;    // smaller differences are errors of rounding

// A flat shape without dents, at most a triangle that was cut on four sides.
struct Shape {
    // Each cut of a shape without dents adds at most one corner, so a triangle cut four times has
    // up to 7.
    std::array<Vector2, 8> corners;
    size_t count = 0;

    void add(Vector2 corner) { corners[count++] = corner; }
    float area() const {
        float twice = 0;
        for (size_t i = 2; i < count; ++i) {
            const Vector2 one = corners[i - 1] - corners[0], other = corners[i] - corners[0];
            twice += one.x * other.y - one.y * other.x;
        }
        return std::abs(twice) / 2;
    }
    // Cuts the shape in two, keeps the part above that place on the axis, and returns the other one.
    Shape takeBelow(int axis, float border) {
        Shape below, above;
        for (size_t i = 0; i < count; ++i) {
            const Vector2 here = corners[i], next = corners[(i + 1) % count];
            (here[axis] < border ? below : above).add(here);
            if ((here[axis] < border) == (next[axis] < border)) continue;
            // Only an edge that crosses the border gets here, so the divisor isn't 0. Both parts
            // share the new corner: on an edge from 1 to 3 with the border at 2.5, it lies 0.75 of
            // the way.
            const Vector2 cut = glm::mix(here, next, (border - here[axis]) / (next[axis] - here[axis]));
            below.add(cut);
            above.add(cut);
        }
        *this = above;
        return below;
    }
};

// The faces of cubes that lie on one plane and look in one direction.
struct Plane {
    int wide, high;
    std::vector<float> covered;    // the part of each square metre that they fill
    float& at(int u, int v) { return covered[size_t(v) * size_t(wide) + size_t(u)]; }
    // The two triangles of a square face add 0.5 each; the margin allows for rounding in the sum.
    bool isFull(int u, int v) { return at(u, v) > 0.99f; }

    void add(Shape shape, Vector2 low, Vector2 high) {
        // Reaching over a border by less than a hair doesn't count: a shape from 2.998 to 4.003
        // touches only square 3.
        const glm::ivec2 from(glm::floor(low + hair)), to(glm::ceil(high - hair));
        for (int v = from.y; v < to.y; ++v) {
            // The cuts go upwards, so what remains of the shape is above the rows already done.
            Shape row = shape.takeBelow(1, float(v + 1));
            for (int u = from.x; u < to.x; ++u) at(u, v) += row.takeBelow(0, float(u + 1)).area();
        }
    }

    // Empties the square metres of a rectangle that begins at a full one, and returns its end.
    glm::ivec2 take(int u, int v) {
        auto isRowFull = [&](int row, int until) {
            for (int i = u; i < until; ++i) {
                if (!isFull(i, row)) return false;
            }
            return true;
        };
        // Grows along u as far as it can, then adds rows that are full over that whole width. The
        // end is exclusive.
        glm::ivec2 end(u, v);
        while (end.x < wide && isFull(end.x, v)) ++end.x;
        while (end.y < high && isRowFull(end.y, end.x)) ++end.y;
        // Emptied squares can't begin or join another wall, so the walls of a plane don't overlap.
        for (int row = v; row < end.y; ++row) std::fill(&at(u, row), &at(u, row) + (end.x - u), 0.f);
        return end;
    }
};

}

std::vector<Wall> wallsOf(const Mesh& cubes) {
    constexpr float smallest = 2;    // in square metres
    const std::span<const uint32_t> triangles = cubes.usedTriangles();
    const std::vector<Vector3>& positions = cubes.positions();
    // Cubes begin half a metre beside whole numbers.
    const Vector3 origin = glm::floor(cubes.bounds().min() + 0.5f + hair) - 0.5f;
    const glm::ivec3 size = glm::ivec3(glm::ceil(cubes.bounds().max() - origin - hair));
    std::map<std::tuple<int, bool, int>, Plane> planes;    // by axis, direction, and place in hundredths of a metre
    for (size_t i = 0; i < triangles.size(); i += 3) {
        Vector3 corners[3];
        for (size_t k = 0; k < 3; ++k) corners[k] = positions.at(triangles[i + k]) - origin;
        const Vector3 low = glm::min(glm::min(corners[0], corners[1]), corners[2]),
                      high = glm::max(glm::max(corners[0], corners[1]), corners[2]),
                      normal = glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
        for (int axis = 0; axis < 3; ++axis) {
            // Only triangles that are flat on an axis count; slanted ones match none and are
            // ignored.
            if (high[axis] - low[axis] > hair || normal[axis] == 0) continue;
            const int u = (axis + 1) % 3, v = (axis + 2) % 3;
            // Faces that look in opposite directions get planes of their own, even at the same
            // place. Rounding to hundredths brings together corners that differ by tiny errors.
            auto [plane, isNew] = planes.try_emplace({axis, normal[axis] > 0, int(std::lround(low[axis] * 100))});
            if (isNew) plane->second = {size[u], size[v], std::vector<float>(size_t(size[u] * size[v]))};
            Shape shape;
            for (const Vector3& corner : corners) shape.add({corner[u], corner[v]});
            plane->second.add(shape, {low[u], low[v]}, {high[u], high[v]});
            break;
        }
    }
    std::vector<Wall> walls;
    for (auto& [key, plane] : planes) {
        const auto [axis, facesUp, place] = key;
        for (int v = 0; v < plane.high; ++v) {
            for (int u = 0; u < plane.wide; ++u) {
                if (!plane.isFull(u, v)) continue;
                const glm::ivec2 end = plane.take(u, v);
                const float area = float((end.x - u) * (end.y - v));
                // The squares are already emptied, so a rectangle this small, such as a single
                // face, is dropped for good.
                if (area < smallest) continue;
                Wall& wall = walls.emplace_back(Wall{{}, axis, facesUp, area});
                // Goes around the rectangle, so corners 0 and 2 are opposite; Cover::add() takes
                // the lowest and highest values from these two.
                const Vector2 ends[] = {{u, v}, {end.x, v}, {end.x, end.y}, {u, end.y}};
                for (int i = 0; i < 4; ++i) {
                    Vector3 corner;
                    corner[axis] = float(place) / 100;
                    corner[(axis + 1) % 3] = ends[i].x;
                    corner[(axis + 2) % 3] = ends[i].y;
                    wall.corners[size_t(i)] = corner + origin;
                }
            }
        }
    }
    return walls;
}

void Cover::begin(const View& view) {
    toClip_ = view.toClip;
    eye_ = view.position;
    // An untouched picture is still all zeros, so clearing it is skipped.
    if (!isEmpty_) nearness_ = {};
    isEmpty_ = true;
}

void Cover::add(std::span<const Wall> walls, const Matrix4& place) {
    constexpr float smallest = 0.001f;    // how large a wall must look; one of 1 is as wide and high as far away
    const Matrix4 toClip = toClip_ * place;
    // Sides and distances are tested in the mesh's own space, where each wall is perpendicular to
    // an axis.
    const Vector3 eye(glm::inverse(place) * Vector4(eye_, 1));
    for (const Wall& wall : walls) {
        const float before = eye[wall.axis] - wall.corners[0][wall.axis];
        if (wall.facesUp ? before <= 0 : before >= 0) continue;
        const Vector3 way =
            eye - glm::clamp(eye, glm::min(wall.corners[0], wall.corners[2]), glm::max(wall.corners[0], wall.corners[2]));
        const float distance = glm::length(way);
        // Compares the area times the cosine of the viewing angle, over the squared distance. Seen
        // straight on, 4 square metres give 0.04 from 10 metres and are kept, but 0.0004 from 100
        // metres and are skipped.
        if (wall.area * std::abs(before) < smallest * distance * distance * distance) continue;
        std::array<Vector4, 4> corners;
        for (size_t i = 0; i < 4; ++i) corners[i] = toClip * Vector4(wall.corners[i], 1);
        add(corners);
    }
}

void Cover::add(const std::array<Vector4, 4>& corners) {
    // The part in front of the eye, in the samples of the picture, with 1 / distance.
    std::array<Vector3, 5> points;
    size_t count = 0;
    auto take = [&](const Vector4& at) {
        // Sample centres have whole numbers, hence the half: the left edge of the picture is at
        // -0.5 and the right one at 383.5.
        points[count++] = {(at.x / at.w + 1) * (width / 2.f) - 0.5f, (at.y / at.w + 1) * (height / 2.f) - 0.5f, 1 / at.w};
    };
    for (size_t i = 0; i < 4; ++i) {
        const Vector4 &one = corners[i], &next = corners[(i + 1) % 4];
        if (one.w >= nearest) take(one);
        // An edge that crosses the limit is cut there; four corners cut once give at most five
        // points.
        if ((one.w >= nearest) != (next.w >= nearest)) take(glm::mix(one, next, (nearest - one.w) / (next.w - one.w)));
    }
    if (count < 3) return;

    // The nearness changes evenly over the picture of a flat wall.
    Vector3 slope(0);
    for (size_t i = 2; i < count; ++i) {
        const Vector3 normal = glm::cross(points[i - 1] - points[0], points[i] - points[0]);
        // The largest triangle gives the steadiest slope; z is twice its area in samples.
        if (std::abs(normal.z) > std::abs(slope.z)) slope = normal;
    }
    if (std::abs(slope.z) < 1) return;
    const float perColumn = -slope.x / slope.z, perRow = -slope.y / slope.z;

    float low = points[0].y, high = low;
    for (size_t i = 1; i < count; ++i) {
        low = std::min(low, points[i].y);
        high = std::max(high, points[i].y);
    }
    const int first = int(std::ceil(std::max(low, 0.f))), last = int(std::floor(std::min(high, height - 1.f)));
    for (int y = first; y <= last; ++y) {
        // With no edge found on this row, these values make begin greater than end, so nothing is
        // drawn.
        float left = width, right = -1;
        for (size_t i = 0; i < count; ++i) {
            const Vector3 &one = points[i], &next = points[(i + 1) % count];
            const float from = one.y - float(y), to = next.y - float(y);
            // A corner exactly on the row counts even when its edge doesn't cross. A level edge
            // then gives its first end, which avoids dividing by zero.
            if ((from < 0) == (to < 0) && from != 0) continue;
            const float x = from == to ? one.x : one.x + (next.x - one.x) * from / (from - to);
            left = std::min(left, x);
            right = std::max(right, x);
        }
        const int begin = int(std::ceil(std::max(left, 0.f))), end = int(std::floor(std::min(right, width - 1.f))) + 1;
        const float start = points[0].z + perRow * (float(y) - points[0].y) - perColumn * points[0].x;
        float* row = nearness_[size_t(y)].data();
        for (int x = begin; x < end; ++x) {
            const float here = start + perColumn * float(x);
            // The greater nearness wins, so the order in which walls are added doesn't matter.
            row[x] = here > row[x] ? here : row[x];
        }
        isEmpty_ = false;
    }
}

bool Cover::hides(const Bounds& bounds) const {
    if (isEmpty_) return false;
    const Vector3 half = bounds.size * 0.5f;
    const Vector4 middle = toClip_ * Vector4(bounds.center, 1), x = toClip_[0] * half.x, y = toClip_[1] * half.y,
                  z = toClip_[2] * half.z;
    // The w of the nearest of the box's eight corners. Past the next check each corner has a
    // positive w, so the divisions below are valid.
    const float distance = middle.w - std::abs(x.w) - std::abs(y.w) - std::abs(z.w);
    if (distance < nearest) return false;
    Vector2 low(1), high(-1);
    for (int i = 0; i < 8; ++i) {
        const Vector4 corner = middle + (i & 1 ? x : -x) + (i & 2 ? y : -y) + (i & 4 ? z : -z);
        const Vector2 at = Vector2(corner) / corner.w;
        low = glm::min(low, at);
        high = glm::max(high, at);
    }
    // Looks at one more sample on each side.
    const Vector2 size(width, height);
    // A point in the middle of the picture lies at column 191.5, so columns 190 to 193 are read.
    // Walls fill only samples whose centres they cover, so the extra sample tells whether they go
    // on past the box.
    const glm::ivec2 from(glm::clamp(glm::floor((low + 1.f) * 0.5f * size - 0.5f) - 1.f, Vector2(0), size - 1.f)),
        to(glm::clamp(glm::ceil((high + 1.f) * 0.5f * size - 0.5f) + 1.f, Vector2(0), size - 1.f));
    // Each sample must hold a wall nearer than the box's nearest corner, with 0.1% to spare. For a
    // corner at 10 metres that means at least 0.1001: a wall at 9 metres is enough, one at 10
    // isn't. Samples without a wall hold 0 and count as seen.
    const float least = 1.001f / distance;
    for (int row = from.y; row <= to.y; ++row) {
        const float* nearness = nearness_[size_t(row)].data();
        int isSeen = 0;
        for (int column = from.x; column <= to.x; ++column) isSeen |= nearness[column] < least;
        if (isSeen) return false;
    }
    return true;
}

}

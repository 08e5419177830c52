#include "engine/graphics/blockFaces.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace tess {

namespace {

// A face seen in the direction in which it may grow: it ends at `far` and begins at `near`.
struct Direction {
    int near[2], far[2];
};
constexpr Direction across{{0, 1}, {3, 2}}, along{{0, 3}, {1, 2}};

int64_t step(float value) { return std::lround(value * 64); }

struct Key {
    std::tuple<int, int, int64_t, int64_t, int64_t, int64_t> row;    // faces that could meet have this in common
    int64_t place = 0;
    uint32_t face = 0;
};

Key keyOf(const BlockFace& face, uint32_t number, const Direction& direction) {
    const CardVertex &a = face.corners[direction.near[0]], &b = face.corners[direction.near[1]];
    Vector3 growth = normalized(face.corners[direction.far[0]].position - a.position);
    Vector3 normal(a.normal[0], a.normal[1], a.normal[2]);
    normal = normalized(normal);
    Vector3 side = glm::cross(normal, growth);
    int facing = a.normal[0] * 3 + a.normal[1] * 5 + a.normal[2] * 7;
    return {{facing, int(a.tile), step(glm::dot(normal, a.position)), step(glm::dot(side, a.position)),
             step(glm::dot(side, b.position)), 0},
            step(glm::dot(growth, a.position)),
            number};
}

bool near(Vector2 a, Vector2 b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y) < 0.005f; }
bool near(Vector3 a, Vector3 b) { return glm::dot(a - b, a - b) < 1e-6f; }

// Whether the light stays the same from the near edge to the far one.
bool isEven(const BlockFace& face, const Direction& direction) {
    for (int i : {0, 1}) {
        if (face.corners[direction.near[i]].color != face.corners[direction.far[i]].color) return false;
    }
    return true;
}

bool goesOn(const BlockFace& first, const BlockFace& second, const Direction& direction) {
    const CardVertex &one = first.corners[0], &other = second.corners[0];
    if (one.tile != other.tile || !std::equal(one.normal, one.normal + 3, other.normal)) return false;
    Vector2 shift = first.corners[direction.far[0]].uv - second.corners[direction.near[0]].uv;
    if (!near(shift, glm::round(shift))) return false;
    for (int i : {0, 1}) {
        const CardVertex &start = first.corners[direction.near[i]], &end = first.corners[direction.far[i]];
        const CardVertex &next = second.corners[direction.near[i]], &last = second.corners[direction.far[i]];
        if (!near(end.position, next.position) || end.color != next.color) return false;
        if (!near(end.uv - next.uv, shift)) return false;
        float length = glm::distance(start.position, end.position), more = glm::distance(next.position, last.position);
        if (!near((end.uv - start.uv) * more, (last.uv - next.uv) * length)) return false;
    }
    return isEven(second, direction);
}

std::vector<BlockFace> joinIn(const Direction& direction, const std::vector<BlockFace>& faces) {
    std::vector<Key> keys(faces.size());
    for (uint32_t i = 0; i < faces.size(); ++i) keys[i] = keyOf(faces[i], i, direction);
    std::sort(keys.begin(), keys.end(),
              [](const Key& a, const Key& b) { return std::tie(a.row, a.place) < std::tie(b.row, b.place); });

    std::vector<BlockFace> joined;
    bool open = false;
    for (const Key& key : keys) {
        const BlockFace& face = faces[key.face];
        if (open && goesOn(joined.back(), face, direction)) {
            for (int i : {0, 1}) {
                CardVertex& end = joined.back().corners[direction.far[i]];
                end.position = face.corners[direction.far[i]].position;
                end.uv += face.corners[direction.far[i]].uv - face.corners[direction.near[i]].uv;
            }
        } else {
            joined.push_back(face);
            open = isEven(face, direction);
        }
    }
    return joined;
}

}

std::vector<BlockFace> joinFaces(std::vector<BlockFace> faces) { return joinIn(along, joinIn(across, faces)); }

}

#include "engine/graphics/blockFaces.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>

namespace tess {

namespace {

// A face in one of its two directions of growth: it begins at `near` and ends at `far`.
struct Direction {
    int near[2], far[2];
};
constexpr Direction across{{0, 1}, {3, 2}}, along{{0, 3}, {1, 2}};

int64_t step(float value) { return std::lround(value * 64); }

struct Key {
    std::tuple<int, int, int64_t, int64_t, int64_t, int64_t> row;    // only faces with equal values can be joined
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

Vector4 lightAt(const CardVertex& corner) { return Vector4(corner.color.r, corner.color.g, corner.color.b, corner.color.a); }

// Faces that were joined. Their light may rise or fall, if it changes evenly from one end to the other.
class Run {
public:
    Run(const BlockFace& face, const Direction& direction) : face_(face), direction_(direction) {}
    const BlockFace& face() const { return face_; }

    bool take(const BlockFace& next) {
        if (!goesOn(next)) return false;
        const Edge meeting{{lengthOf(face_, 0), lengthOf(face_, 1)},
                           {lightAt(next.corners[direction_.near[0]]), lightAt(next.corners[direction_.near[1]])}};
        passed_.push_back(meeting);
        if (!isEvenTo(next)) {
            passed_.pop_back();
            return false;
        }
        for (int i : {0, 1}) {
            CardVertex& end = face_.corners[direction_.far[i]];
            end.position = next.corners[direction_.far[i]].position;
            end.uv += next.corners[direction_.far[i]].uv - next.corners[direction_.near[i]].uv;
            end.color = next.corners[direction_.far[i]].color;
        }
        return true;
    }

private:
    struct Edge {
        float at[2];    // both ends, in metres from the first face
        Vector4 light[2];
    };

    float lengthOf(const BlockFace& face, int i) const {
        return glm::distance(face.corners[direction_.near[i]].position, face.corners[direction_.far[i]].position);
    }

    bool goesOn(const BlockFace& next) const {
        const CardVertex &one = face_.corners[0], &other = next.corners[0];
        if (one.tile != other.tile || !std::equal(one.normal, one.normal + 3, other.normal)) return false;
        const Vector2 shift = face_.corners[direction_.far[0]].uv - next.corners[direction_.near[0]].uv;
        if (!near(shift, glm::round(shift))) return false;
        for (int i : {0, 1}) {
            const CardVertex &start = face_.corners[direction_.near[i]], &end = face_.corners[direction_.far[i]];
            const CardVertex &begin = next.corners[direction_.near[i]], &last = next.corners[direction_.far[i]];
            if (!near(end.position, begin.position) || !looksAlike(lightAt(end), lightAt(begin))) return false;
            if (!near(end.uv - begin.uv, shift)) return false;
            if (!near((end.uv - start.uv) * lengthOf(next, i), (last.uv - begin.uv) * lengthOf(face_, i))) return false;
        }
        return true;
    }

    bool isEvenTo(const BlockFace& next) const {
        Vector4 slope[2];
        for (int i : {0, 1}) {
            const Vector4 first = lightAt(face_.corners[direction_.near[i]]),
                          last = lightAt(next.corners[direction_.far[i]]);
            const float whole = lengthOf(face_, i) + lengthOf(next, i);
            for (const Edge& edge : passed_) {
                if (!looksAlike(edge.light[i], glm::mix(first, last, edge.at[i] / whole))) return false;
            }
            slope[i] = last - first;
        }
        return looksAlike(slope[0], slope[1]);    // otherwise the face's two triangles would be visible
    }

    BlockFace face_;
    const Direction& direction_;
    std::vector<Edge> passed_;    // the edges where faces were joined
};

std::vector<BlockFace> joinIn(const Direction& direction, const std::vector<BlockFace>& faces) {
    std::vector<Key> keys(faces.size());
    for (uint32_t i = 0; i < faces.size(); ++i) keys[i] = keyOf(faces[i], i, direction);
    std::sort(keys.begin(), keys.end(),
              [](const Key& a, const Key& b) { return std::tie(a.row, a.place) < std::tie(b.row, b.place); });

    std::vector<BlockFace> joined;
    std::optional<Run> run;
    for (const Key& key : keys) {
        const BlockFace& face = faces[key.face];
        if (run && run->take(face)) continue;
        if (run) joined.push_back(run->face());
        run.emplace(face, direction);
    }
    if (run) joined.push_back(run->face());
    return joined;
}

}

bool looksAlike(Vector4 a, Vector4 b) {
    constexpr float unseen = 5;
    const Vector4 apart = glm::abs(a - b);
    return std::max({apart.x, apart.y, apart.z, apart.w}) <= unseen;
}

std::vector<BlockFace> joinFaces(std::vector<BlockFace> faces) { return joinIn(along, joinIn(across, faces)); }

}

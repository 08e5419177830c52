/*
 * Turns a loose list of triangles into a mesh with fewer of them that looks the same. Triangles
 * are sorted into parts that share a plane, a tile and a texture layout; each part merges equal
 * corners, then takes out one corner after another and closes the hole with a fan of new
 * triangles. A corner goes only if the new triangles show the light of the old ones at the places
 * noted for it. A part has to get all its triangles before it is simplified, and is written out
 * last. Its methods hand each other the ring of neighbours around a corner in shared buffers,
 * which the next walk around a corner overwrites.
 */
#include "tools/builder/map/flatParts.h"

#include "engine/graphics/blockFaces.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <tuple>

namespace tess::builder {

namespace {

// Lamps shine on the corners of triangles, so a flash in a corner of a longer triangle would light up a whole wall. In metres.
constexpr float longest = 8;

// Twice the area of the triangle between a and b, and above 0 if b lies to the left of a.
float cross(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }
// Whole 64ths, so that numbers with small rounding errors can serve as keys: 0.5 and 0.501 both
// give 32.
int steps(float value) { return int(std::lround(value * 64)); }

// Where a texture lies on a plane. Places on the plane are given by two of their three coordinates.
struct Layout {
    int axes[2];
    Vector2 along[2], start;    // uv = start + along[0] * x + along[1] * y

    Vector2 flat(Vector3 place) const { return {place[axes[0]], place[axes[1]]}; }
    Vector2 uv(Vector3 place) const { return start + along[0] * place[axes[0]] + along[1] * place[axes[1]]; }
};

std::optional<Layout> layoutOf(const CardVertex* triangle) {
    const Vector3 normal =
        glm::cross(triangle[1].position - triangle[0].position, triangle[2].position - triangle[0].position);
    const Vector3 size = glm::abs(normal);
    // The axis that the normal follows most is dropped, so the plane never shrinks to a line when
    // seen along it.
    const int main = size.x > std::max(size.y, size.z) ? 0 : size.y > size.z ? 1 : 2;
    Layout layout{{(main + 1) % 3, (main + 2) % 3}, {}, {}};
    if (normal[main] < 0) std::swap(layout.axes[0], layout.axes[1]);    // so that all triangles turn to the left
    const Vector2 origin = layout.flat(triangle[0].position), a = layout.flat(triangle[1].position) - origin,
                  b = layout.flat(triangle[2].position) - origin;
    const float area = cross(a, b);
    // Triangles without an area have no direction for their texture, and the divisions below need
    // one that is not 0.
    if (area < 1e-6f) return {};
    const Vector2 towardsA = triangle[1].uv - triangle[0].uv, towardsB = triangle[2].uv - triangle[0].uv;
    // Solves for the change of uv per metre on both axes. With a = (2, 0), b = (0, 2) and uv
    // growing by (1, 0) and (0, 1), the area is 4 and the results are (0.5, 0) and (0, 0.5).
    layout.along[0] = (towardsA * b.y - towardsB * a.y) / area;
    layout.along[1] = (towardsB * a.x - towardsA * b.x) / area;
    layout.start = triangle[0].uv - layout.along[0] * origin.x - layout.along[1] * origin.y;
    return layout;
}

// Triangles on one plane whose texture goes on from one to the next.
class FlatPart {
public:
    explicit FlatPart(const Layout& layout) : layout_(layout) {}

    void add(const CardVertex* triangle) {
        Triangle added;
        for (int i = 0; i < 3; ++i) added.corners[i] = cornerAt(triangle[i]);
        // Corners that were merged into one leave a triangle without an area.
        if (added.corners[0] == added.corners[1] || added.corners[1] == added.corners[2] ||
            added.corners[2] == added.corners[0])
            return;
        // The longest side is left out: a cube's side looks the same whichever way it is cut in two.
        LitPlace middles[3];
        float lengths[3];
        for (int i = 0; i < 3; ++i) {
            const Corner &one = corners_[added.corners[i]], &other = corners_[added.corners[(i + 1) % 3]];
            middles[i] = {(one.place + other.place) / 2.f, (one.light + other.light) / 2.f};
            lengths[i] = glm::distance(one.place, other.place);
        }
        // The number of an edge, not the length limit of the same name above. Edge i runs from
        // corner i to the next one.
        const auto longest = std::max_element(lengths, lengths + 3) - lengths;
        added.shown = {middles[(longest + 1) % 3], middles[(longest + 2) % 3]};
        // This is the number the triangle is about to get, so it has to be taken before the
        // triangle is added.
        for (uint32_t corner : added.corners) corners_[corner].triangles.push_back(uint32_t(triangles_.size()));
        triangles_.push_back(std::move(added));
    }

    void simplify() {
        // `separate` can append corners, so the size is read anew each time and the copies get
        // their turn too.
        for (uint32_t corner = 0; corner < corners_.size(); ++corner) separate(corner);
        std::vector<uint32_t> waiting(corners_.size());
        for (uint32_t i = 0; i < waiting.size(); ++i) waiting[i] = i;
        while (!waiting.empty()) {
            std::vector<uint32_t> next;
            for (uint32_t corner : waiting) {
                // Cleared before the attempt, so that a later removal beside this corner can put
                // it on the list again.
                corners_[corner].isWaiting = false;
                if (!remove(corner)) continue;
                for (uint32_t neighbour : ring_) {
                    // Only a changed neighbourhood gives a corner another chance. The flag keeps
                    // it from being listed twice. The rounds come to an end because each removal
                    // leaves one corner less.
                    if (!std::exchange(corners_[neighbour].isWaiting, true)) next.push_back(neighbour);
                }
            }
            waiting = std::move(next);
        }
    }

    void addTo(MeshArrays& mesh) {
        std::vector<uint32_t> numbers(corners_.size());
        for (uint32_t i = 0; i < corners_.size(); ++i) {
            if (corners_[i].triangles.empty()) continue;
            const CardVertex& vertex = corners_[i].vertex;
            numbers[i] = uint32_t(mesh.positions.size());
            // Only the written position moves. The stored one stays, since the overlap of other
            // corners is worked out from it.
            mesh.positions.push_back(vertex.position + overlap(i));
            mesh.normals.push_back(Vector3(vertex.normal[0], vertex.normal[1], vertex.normal[2]) / 127.f);
            // Taken from the layout and not from the vertex: merged triangles may have started
            // whole tiles apart, and the shifted corner needs the uv of its new place.
            mesh.uvs.push_back(layout_.uv(mesh.positions.back()));
            mesh.colors.push_back(vertex.color);
            mesh.tiles.push_back(uint8_t(vertex.tile));
        }
        for (const Triangle& triangle : triangles_) {
            for (uint32_t corner : triangle.corners) {
                if (!triangle.isGone) mesh.triangles.push_back(numbers[corner]);
            }
        }
    }

private:
    using Corners = std::array<uint32_t, 3>;
    struct LitPlace {
        Vector2 place;
        Vector4 light;
    };
    // A corner belongs to one light as well as one place. It keeps the vertex that came first, and
    // the numbers of the triangles that still use it; once it is removed, that list is empty.
    struct Corner {
        CardVertex vertex;
        Vector2 place;
        Vector4 light;
        std::vector<uint32_t> triangles;
        bool isWaiting = true;
    };
    struct Triangle {
        Corners corners{};
        std::vector<LitPlace> shown{};    // removed corners and middles of edges, whose light this triangle has to show
        // Replaced triangles stay in the list with this mark, because corners refer to triangles
        // by number.
        bool isGone = false;
    };

    uint32_t cornerAt(const CardVertex& vertex) {
        const Vector2 place = layout_.flat(vertex.position);
        const Vector4 light(vertex.color.r, vertex.color.g, vertex.color.b, vertex.color.a);
        // One place can have several corners, one for each light. A hard edge between light and
        // shadow thus becomes a rim on both sides and is kept.
        std::vector<uint32_t>& here = places_[{steps(place.x), steps(place.y)}];
        for (uint32_t corner : here) {
            if (looksAlike(corners_[corner].light, light)) return corner;
        }
        here.push_back(uint32_t(corners_.size()));
        corners_.push_back({vertex, place, light, {}});
        return here.back();
    }

    // Fills `ring_` with the neighbours of a corner, in their order around it. Returns whether they surround it.
    bool goAround(uint32_t corner) {
        edges_.clear();
        for (uint32_t number : corners_[corner].triangles) {
            const Corners& corners = triangles_[number].corners;
            const int at = corners[0] == corner ? 0 : corners[1] == corner ? 1 : 2;
            // The edge opposite the corner. As all triangles turn to the left, the end of one such
            // edge is the start of the next one around the corner.
            edges_.emplace_back(corners[(at + 1) % 3], corners[(at + 2) % 3]);
        }
        // Looks for an edge that no other leads to, where an open fan begins. If there is none,
        // the edges form a closed ring and any may be first.
        auto first = std::ranges::find_if(
            edges_, [&](const Edge& edge) { return std::ranges::find(edges_, edge.first, &Edge::second) == edges_.end(); });
        const bool isSurrounded = first == edges_.end();
        if (isSurrounded) first = edges_.begin();
        ring_ = {first->first};
        // Edges 1-2, 2-3, 3-4 and 4-1 give the ring 1, 2, 3, 4. Without 4-1 the ring is the same,
        // but open. The limit on its size ends the walk if the edges loop without coming back to
        // the first corner.
        for (auto edge = first; edge != edges_.end() && ring_.size() <= edges_.size();
             edge = std::ranges::find(edges_, ring_.back(), &Edge::first)) {
            if (edge->second == ring_.front()) break;
            ring_.push_back(edge->second);
        }
        return isSurrounded;
    }

    // Triangles that touch only in this corner get corners of their own.
    void separate(uint32_t corner) {
        const bool isSurrounded = goAround(corner);
        // A closed ring has as many edges as corners, an open one has one less. Two triangles that
        // touch at a tip have two edges but a ring of two, so they are split.
        if (edges_.size() == ring_.size() - (isSurrounded ? 0 : 1)) return;
        std::vector<uint32_t> here, others;
        for (uint32_t number : corners_[corner].triangles) {
            const bool isHere = std::ranges::all_of(triangles_[number].corners, [&](uint32_t other) {
                return other == corner || std::ranges::find(ring_, other) != ring_.end();
            });
            (isHere ? here : others).push_back(number);
        }
        if (others.empty()) return;
        // The copy goes to the end, where the loop in `simplify` reaches it and splits it further
        // if need be.
        const auto copy = uint32_t(corners_.size());
        for (uint32_t number : others) std::ranges::replace(triangles_[number].corners, corner, copy);
        corners_[corner].triangles = std::move(here);
        Corner added = corners_[corner];
        added.triangles = std::move(others);
        corners_.push_back(std::move(added));
    }

    // Fills the hole that a corner would leave with triangles which all begin at one of its neighbours.
    bool remove(uint32_t corner) {
        const Corner& gone = corners_[corner];
        if (gone.triangles.empty()) return false;
        if (!goAround(corner)) {
            // At the rim, only corners on a straight line can go.
            const Vector2 a = corners_[ring_.front()].place - gone.place, b = corners_[ring_.back()].place - gone.place;
            // The two neighbours along the rim have to lie in one line with the corner and on
            // opposite sides of it, or the outline would change.
            if (std::abs(cross(a, b)) > 1e-4f || glm::dot(a, b) > 0) return false;
        }
        if (ring_.size() < 3) return false;
        // The corner's own light has to survive, and so do the places its triangles had to show
        // from earlier removals. Otherwise small differences would add up.
        shown_ = {{gone.place, gone.light}};
        for (uint32_t number : gone.triangles) {
            const std::vector<LitPlace>& before = triangles_[number].shown;
            shown_.insert(shown_.end(), before.begin(), before.end());
        }
        // Short edges are tried first, since they keep the triangles compact.
        starts_.clear();
        for (uint32_t start : ring_) {
            float length = 0;
            for (uint32_t other : ring_) {
                const Vector2 way = corners_[other].place - corners_[start].place;
                length += glm::dot(way, way);
            }
            // The sum of squared distances to the rest of the ring, with the position in `ring_`
            // that `fill` expects.
            starts_.emplace_back(length, starts_.size());
        }
        std::ranges::sort(starts_);
        // Stops at the first start that works, which leaves its triangles and takers in the
        // buffers for `replace`.
        if (std::ranges::none_of(starts_, [&](const auto& start) { return fill(start.second); })) return false;
        replace(corner);
        return true;
    }

    // Tries a fan from one corner of the ring. For a ring of five and start 3 it is 3-4-0, 3-0-1
    // and 3-1-2.
    bool fill(size_t start) {
        filling_.clear();
        for (size_t i = 1; i + 1 < ring_.size(); ++i) {
            const auto& [a, b, c] = filling_.emplace_back(
                std::array{ring_[start], ring_[(start + i) % ring_.size()], ring_[(start + i + 1) % ring_.size()]});
            const Vector2 toB = corners_[b].place - corners_[a].place, toC = corners_[c].place - corners_[a].place;
            // Where the ring bends inwards, a triangle of the fan would turn over or become a
            // sliver, so another start has to be tried.
            if (cross(toB, toC) < 1e-3f || std::max(glm::length(toB), glm::length(toC)) > longest) return false;
        }
        takers_.clear();
        for (const LitPlace& place : shown_) {
            auto taker = std::ranges::find_if(filling_, [&](const Corners& corners) { return shows(corners, place); });
            if (taker == filling_.end()) return false;
            takers_.push_back(taker - filling_.begin());
        }
        return true;
    }

    // Whether a triangle covers a place and has the same light there.
    bool shows(const Corners& corners, const LitPlace& lit) const {
        const Corner &a = corners_[corners[0]], &b = corners_[corners[1]], &c = corners_[corners[2]];
        const Vector2 place = lit.place - a.place, toB = b.place - a.place, toC = c.place - a.place;
        // The shares of b and c in the light; the rest is a's. With toB = (2, 0), toC = (0, 2) and
        // place (1, 1) both are 0.5, so the place lies halfway between b and c. `fill` has already
        // refused areas close to 0.
        const float area = cross(toB, toC), ofB = cross(place, toC) / area, ofC = cross(toB, place) / area;
        return std::min({ofB, ofC, 1 - ofB - ofC}) > -1e-3f &&
               looksAlike(a.light * (1 - ofB - ofC) + b.light * ofB + c.light * ofC, lit.light);
    }

    void replace(uint32_t corner) {
        // The list is taken out first, because the loop erases from the lists of all three
        // corners, this one included.
        for (uint32_t number : std::exchange(corners_[corner].triangles, {})) {
            triangles_[number].isGone = true;
            triangles_[number].shown = {};
            for (uint32_t neighbour : triangles_[number].corners) std::erase(corners_[neighbour].triangles, number);
        }
        const size_t first = triangles_.size();
        for (const Corners& corners : filling_) {
            for (uint32_t neighbour : corners) corners_[neighbour].triangles.push_back(uint32_t(triangles_.size()));
            triangles_.push_back({corners});
        }
        // `takers_` counts within the fan, so the number of its first triangle is added.
        for (size_t i = 0; i < shown_.size(); ++i) triangles_[first + takers_[i]].shown.push_back(shown_[i]);
    }

    // Where a long side meets several short ones, rounding leaves pinholes. Parts that overlap by a hair's breadth close them.
    Vector3 overlap(uint32_t corner) {
        constexpr float hair = 0.0003f;
        // Corners inside a part stay where they are; only its rim grows.
        if (goAround(corner)) return zero;
        auto outwards = [&](uint32_t along, uint32_t inside) {
            const Vector3 &here = corners_[corner].vertex.position, way = corners_[along].vertex.position - here,
                          inwards = corners_[inside].vertex.position - here;
            // Takes away what runs along the rim, so the rest stands at a right angle to it, and
            // turns it outwards.
            return -normalized(inwards - way * (glm::dot(inwards, way) / glm::dot(way, way)));
        };
        const Vector3 one = outwards(ring_.front(), ring_[1]), other = outwards(ring_.back(), ring_[ring_.size() - 2]);
        // Moves both edges out by one hair. On a straight rim the corner moves by exactly that, at
        // a right angle by 1.41 times as much. The lower limit keeps sharp tips from shooting out.
        return (one + other) * (hair / std::max(1 + glm::dot(one, other), 0.2f));
    }

    using Edge = std::pair<uint32_t, uint32_t>;

    Layout layout_;
    std::vector<Corner> corners_;
    std::vector<Triangle> triangles_;
    // Only `cornerAt` uses it. Copies made by `separate` are missing here, so triangles have to be
    // added before that.
    std::map<std::pair<int, int>, std::vector<uint32_t>> places_;

    // Kept from one corner to the next to save memory allocations.
    std::vector<Edge> edges_;    // of the triangles around a corner, opposite of it
    // Filled by `goAround`; `simplify` still reads it after a removal, so nothing in between may
    // walk around another corner.
    std::vector<uint32_t> ring_;
    std::vector<LitPlace> shown_;
    std::vector<std::pair<float, size_t>> starts_;
    std::vector<Corners> filling_;
    std::vector<size_t> takers_;    // for each of `shown_` its triangle in `filling_`
};

}

MeshArrays joinTriangles(std::span<const CardVertex> triangles) {
    using Facing = std::tuple<int, int, int, int, int>;               // normal, axis, distance from the origin
    using Picture = std::tuple<int, int, int, int, int, int, int>;    // tile, directions, start
    std::map<std::pair<Facing, Picture>, FlatPart> parts;
    // Corners left over at the end that make no whole triangle are ignored.
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const CardVertex& vertex = triangles[i];
        const std::optional<Layout> layout = layoutOf(&vertex);
        if (!layout) continue;
        const Vector3 normal = normalized(Vector3(vertex.normal[0], vertex.normal[1], vertex.normal[2]));
        const Facing facing{vertex.normal[0], vertex.normal[1], vertex.normal[2], layout->axes[0] * 3 + layout->axes[1],
                            steps(glm::dot(normal, vertex.position))};
        const auto& along = layout->along;
        // Whole tiles are cut off the start, since the texture repeats: 2.25 gives 144, and 144 &
        // 63 is 16, the same as for 0.25.
        const Picture picture{int(vertex.tile),  steps(along[0].x),           steps(along[0].y),          steps(along[1].x),
                              steps(along[1].y), steps(layout->start.x) & 63, steps(layout->start.y) & 63};
        // The first triangle's layout serves the whole part; later ones with the same key differ
        // from it by whole tiles or rounding.
        parts.try_emplace({facing, picture}, *layout).first->second.add(&vertex);
    }
    MeshArrays mesh;
    for (auto& [key, part] : parts) {
        part.simplify();
        part.addTo(mesh);
    }
    return mesh;
}

}

/*
 * Checks the bytes of one Detour tile before the library uses them. TileParts cuts them into the
 * arrays that the header announces, each within what is left, and then checkTile compares the
 * indices in them with the sizes of the arrays they point into. The first mismatch throws.
 */
#include "engine/navigation/detour.h"

#include <stdexcept>

namespace tess {

namespace {

void require(bool condition) {
    if (!condition) throw std::runtime_error("a stored navigation map is damaged");
}

// Hands out the arrays of a tile in their order.
class TileParts {
public:
    explicit TileParts(std::span<const uint8_t> tile) : rest_(tile) {}

    template<class T>
    std::span<const T> next(int count) {
        // Divides instead of multiplying, so that a huge count can't overflow its way past the
        // check.
        require(count >= 0 && size_t(count) <= rest_.size() / sizeof(T));
        std::span<const T> part(reinterpret_cast<const T*>(rest_.data()), size_t(count));
        // Detour pads each array to four bytes: 6 bytes take up 8.
        size_t size = (part.size_bytes() + 3) / 4 * 4;
        require(size <= rest_.size());
        rest_ = rest_.subspan(size);
        return part;
    }

private:
    std::span<const uint8_t> rest_;
};

}

// The library follows the numbers in a tile without a look at their range.
void checkTile(std::span<const uint8_t> tile) {
    TileParts parts(tile);
    const dtMeshHeader& header = parts.next<dtMeshHeader>(1).front();
    require(header.magic == DT_NAVMESH_MAGIC && header.version == DT_NAVMESH_VERSION);
    auto points = parts.next<Vector3>(header.vertCount);
    auto polygons = parts.next<dtPoly>(header.polyCount);
    // Only skipped: Detour fills the links anew when it adds a tile.
    parts.next<dtLink>(header.maxLinkCount);
    auto details = parts.next<dtPolyDetail>(header.detailMeshCount);
    auto detailPoints = parts.next<Vector3>(header.detailVertCount);
    auto triangles = parts.next<std::array<uint8_t, 4>>(header.detailTriCount);
    auto nodes = parts.next<dtBVNode>(header.bvNodeCount);
    auto connections = parts.next<dtOffMeshConnection>(header.offMeshConCount);

    // Polygons of the ground come first and have details; those of the links follow.
    require(header.offMeshBase == header.detailMeshCount && header.offMeshBase <= header.polyCount);
    for (const dtPoly& polygon : polygons) {
        require(polygon.vertCount >= 2 && polygon.vertCount <= DT_VERTS_PER_POLYGON);
        for (int i = 0; i < polygon.vertCount; ++i) {
            require(polygon.verts[i] < points.size());
            // Neighbours count from 1, with 0 for none, so the number of polygons is itself
            // allowed.
            require(polygon.neis[i] & DT_EXT_LINK || polygon.neis[i] <= polygons.size());
        }
    }
    for (size_t i = 0; i < details.size(); ++i) {
        const dtPolyDetail& detail = details[i];
        require(size_t(detail.vertBase) + detail.vertCount <= detailPoints.size());
        require(size_t(detail.triBase) + detail.triCount <= triangles.size());
        for (const auto& triangle : triangles.subspan(detail.triBase, detail.triCount)) {
            // Numbers below vertCount mean corners of the polygon, those above its detail points.
            // With 4 corners and 2 points, 0 to 5 are valid. The check of offMeshBase ensures that
            // polygons[i] exists.
            for (int corner = 0; corner < 3; ++corner) require(triangle[corner] < polygons[i].vertCount + detail.vertCount);
        }
    }
    for (size_t i = 0; i < nodes.size(); ++i) {
        int64_t value = nodes[i].i;    // a polygon, or how far to jump
        // A jump may reach just past the end: of 10 nodes, node 7 may hold -3 but not -4. In 64
        // bits even the smallest int can be negated.
        require(value >= 0 ? value < header.polyCount : -value <= int64_t(nodes.size() - i));
    }
    for (const dtOffMeshConnection& connection : connections) require(connection.poly < polygons.size());
}

}

#include "engine/assets/Bundle.h"
#include "engine/navigation/detour.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <stdexcept>

namespace tess {

namespace {

constexpr int mostNodes = 4096;    // that a search looks at
constexpr int mostPolygons = 1024, mostCorners = 256;

Asset<Resource> readStored(Bytes bytes, const std::string&) { return make<NavigationMap>(std::move(bytes)); }
const AssetReader reader("navigation", &NavigationMap::staticType, readStored);

dtQueryFilter filterOf(uint32_t areas) {
    dtQueryFilter filter;
    filter.setIncludeFlags(static_cast<unsigned short>(areas));
    return filter;
}

}

void NavigationMap::describe(Describe<NavigationMap>&) {}

NavigationMap::NavigationMap(Bytes stored) : stored_(std::move(stored)), mesh_(std::make_unique<Mesh>()) {
    std::span<const uint8_t> rest = stored_;
    auto take = [&](void* into, size_t size) {
        if (rest.size() < size) throw std::runtime_error("a stored navigation map is cut off");
        std::memcpy(into, rest.data(), size);
        rest = rest.subspan(size);
    };
    StoredMap header;
    take(&header, sizeof header);
    if (header.mark != StoredMap::rightMark) throw std::runtime_error("this is no stored navigation map");

    dtNavMeshParams params{};
    std::copy_n(&header.origin.x, 3, params.orig);
    params.tileWidth = params.tileHeight = header.tileSize;
    params.maxTiles = int(std::bit_ceil(std::max(header.tiles, 1u)));
    params.maxPolys = int(std::bit_ceil(std::max(header.mostPolygons, 1u)));
    mesh_->mesh.reset(dtAllocNavMesh());
    if (dtStatusFailed(mesh_->mesh->init(&params))) throw std::runtime_error("a navigation map is too large");
    for (uint32_t i = 0; i < header.tiles; ++i) {
        uint32_t size;
        take(&size, sizeof size);
        if (size > rest.size()) throw std::runtime_error("a stored navigation map is cut off");
        auto* tile = static_cast<uint8_t*>(dtAlloc(size, DT_ALLOC_PERM));    // the mesh takes it over
        take(tile, size);
        try {
            checkTile({tile, size});
            if (dtStatusFailed(mesh_->mesh->addTile(tile, int(size), DT_TILE_FREE_DATA, 0, nullptr)))
                throw std::runtime_error("a stored navigation map has a tile too many");
        } catch (...) {
            dtFree(tile);
            throw;
        }
    }
    mesh_->query.reset(dtAllocNavMeshQuery());
    mesh_->query->init(mesh_->mesh.get(), mostNodes);
}

NavigationMap::~NavigationMap() = default;

NavigationMap::Mesh::Place NavigationMap::Mesh::nearest(Vector3 point, float radius, uint32_t areas) const {
    Vector3 reach(std::max(radius, 1e-3f));
    dtQueryFilter filter = filterOf(areas);
    Place found;
    query->findNearestPoly(&point.x, &reach.x, &filter, &found.polygon, &found.point.x);
    if (found.polygon && glm::distance(found.point, point) > radius) found.polygon = 0;
    return found;
}

std::optional<Vector3> NavigationMap::nearest(Vector3 point, float radius, uint32_t areas) const {
    Mesh::Place found = mesh_->nearest(point, radius, areas);
    if (!found.polygon) return {};
    return found.point;
}

std::vector<Vector3> NavigationMap::path(Vector3 from, Vector3 to) const {
    constexpr float near = 1;
    Mesh::Place start = mesh_->nearest(from, near), end = mesh_->nearest(to, near);
    if (!start.polygon || !end.polygon) return {};
    dtQueryFilter filter = filterOf(allAreas);
    dtPolyRef polygons[mostPolygons];
    int count = 0;
    mesh_->query->findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons, &count,
                           mostPolygons);
    if (count == 0 || polygons[count - 1] != end.polygon) return {};    // it leads only near it
    std::vector<Vector3> corners(mostCorners);
    mesh_->query->findStraightPath(&start.point.x, &end.point.x, polygons, count, &corners[0].x, nullptr, nullptr, &count,
                                   mostCorners);
    corners.resize(count);
    return corners;
}

}

/*
 * Turns the colliders of a scene into a stored navigation map. groundOf gathers triangles and
 * links; bake lays a grid of square tiles over them, gives each tile the triangles that reach into
 * it and lets several threads run bakeTile on them. Each tile goes through Recast from a grid of
 * cells to polygons and ends as Detour data, which bake packs behind a StoredMap header.
 */
#include "engine/navigation/bake.h"

#include "engine/navigation/NavigationLink.h"
#include "engine/navigation/detour.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Object.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/Recast.h>

#include <atomic>
#include <cmath>
#include <future>
#include <stdexcept>
#include <thread>

namespace tess {

namespace {

constexpr float cell = 0.125f;    // of the grid that the ground is drawn into; cubes fill whole cells
constexpr int tileCells = 256;
constexpr float tileSize = tileCells * cell;

// Makes a deleter out of one of the library's free functions, so that a step that throws leaks
// nothing.
template<auto release>
struct Release {
    template<class T>
    void operator()(T* made) const {
        release(made);
    }
};
template<class T, auto release>
using Made = std::unique_ptr<T, Release<release>>;

void require(bool done, const char* step) {
    if (!done) throw std::runtime_error(std::string("baking a navigation map failed at ") + step);
}

// Bakes one square of the world from the triangles that reach into it.
Bytes bakeTile(const GroundPlan& ground, const std::vector<int>& corners, const WalkerSize& size, Vector3 origin,
               float height, int x, int z, uint32_t& polygonCount) {
    rcContext context(false);
    rcConfig config{};
    config.cs = config.ch = cell;
    config.walkableSlopeAngle = size.steepest;
    // A height of 1.8 is 14.4 cells, rounded up to 15, less one is 14.
    config.walkableHeight = int(std::ceil(size.height / cell)) - 1;    // the room over the ground must be higher than this
    // Rounded down, so that nobody climbs more than his step: 0.55 is 4.4 cells and becomes 4, or
    // 0.5 units.
    config.walkableClimb = int(std::floor(size.stepHeight / cell));
    // Rounded up, to keep figures clear of walls: 0.2 is 1.6 cells and becomes 2.
    config.walkableRadius = int(std::ceil(size.radius / cell));
    config.maxEdgeLen = int(12 / cell);
    config.maxSimplificationError = 1.1f;
    // Areas are counted in cells: 16 are a patch of 0.5 by 0.5 units, 400 one of 2.5 by 2.5.
    // Smaller patches on their own are dropped, and regions below the second number are merged
    // into neighbours where possible.
    config.minRegionArea = 16;
    config.mergeRegionArea = 400;
    config.maxVertsPerPoly = DT_VERTS_PER_POLYGON;
    config.tileSize = tileCells;
    // The tile is drawn with a margin, so that eroding and dividing it see what stands just across
    // its boundary and the edges of neighbouring tiles fit together. With a radius of 2 cells it
    // is 5 cells, or 0.625 units.
    config.borderSize = config.walkableRadius + 3;
    config.width = config.height = tileCells + config.borderSize * 2;
    config.detailSampleDist = cell * 6;
    config.detailSampleMaxError = cell;
    float border = config.borderSize * cell;
    // With the default size, tile 1 along x begins at origin.x + 32 - 0.625 and is 33.25 units
    // wide, margins included.
    Vector3 low = origin + Vector3(x, 0, z) * tileSize - Vector3(border, 0, border);
    Vector3 high = low + Vector3(tileSize + 2 * border, height, tileSize + 2 * border);
    std::copy_n(&low.x, 3, config.bmin);
    std::copy_n(&high.x, 3, config.bmax);

    // Corner numbers count through the triangles of the whole plan, so each tile gets the full
    // array. It isn't empty here, as bake skips tiles without corners.
    const float* points = &ground.triangles[0].x;
    int pointCount = int(ground.triangles.size()), triangleCount = int(corners.size() / 3);
    // Triangles that are too steep keep the null area. They are still drawn into the grid, where
    // they block the way.
    std::vector<unsigned char> areas(triangleCount, RC_NULL_AREA);
    rcMarkWalkableTriangles(&context, config.walkableSlopeAngle, points, pointCount, corners.data(), triangleCount,
                            areas.data());
    Made<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    require(
        rcCreateHeightfield(&context, *field, config.width, config.height, config.bmin, config.bmax, config.cs, config.ch),
        "its grid");
    require(rcRasterizeTriangles(&context, points, pointCount, corners.data(), areas.data(), triangleCount, *field,
                                 config.walkableClimb),
            "its triangles");
    // The order matters: first low obstacles that a step can climb become walkable, then ledges
    // and places without headroom are taken away from the result.
    rcFilterLowHangingWalkableObstacles(&context, config.walkableClimb, *field);
    rcFilterLedgeSpans(&context, config.walkableHeight, config.walkableClimb, *field);
    rcFilterWalkableLowHeightSpans(&context, config.walkableHeight, *field);

    Made<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    require(rcBuildCompactHeightfield(&context, config.walkableHeight, config.walkableClimb, *field, *open),
            "its open space");
    // The compact field has all that the later steps need; the grid is freed early because several
    // tiles are baked at once.
    field.reset();
    // Takes a rim as wide as the radius off the ground, so that the middle of a figure may go
    // right up to the edge of a polygon.
    require(rcErodeWalkableArea(&context, config.walkableRadius, *open), "its edges");
    require(rcBuildDistanceField(&context, *open), "its distances");
    require(rcBuildRegions(&context, *open, config.borderSize, config.minRegionArea, config.mergeRegionArea), "its regions");
    Made<rcContourSet, rcFreeContourSet> outlines(rcAllocContourSet());
    require(rcBuildContours(&context, *open, config.maxSimplificationError, config.maxEdgeLen, *outlines), "its outlines");
    // Without walkable ground the result is empty, and bake leaves the tile out of the map.
    if (outlines->nconts == 0) return {};
    Made<rcPolyMesh, rcFreePolyMesh> mesh(rcAllocPolyMesh());
    require(rcBuildPolyMesh(&context, *outlines, config.maxVertsPerPoly, *mesh), "its polygons");
    Made<rcPolyMeshDetail, rcFreePolyMeshDetail> detail(rcAllocPolyMeshDetail());
    require(rcBuildPolyMeshDetail(&context, *mesh, *open, config.detailSampleDist, config.detailSampleMaxError, *detail),
            "its heights");
    if (mesh->npolys == 0) return {};
    // Recast leaves the flags at 0, and a Detour filter passes over polygons that share no flag
    // with it.
    for (int i = 0; i < mesh->npolys; ++i) {
        mesh->areas[i] = 0;
        mesh->flags[i] = 1;    // bit n for area n
    }

    size_t links = ground.links.size();
    // An end of a link is joined to ground within this distance, 0.4 for the default radius.
    std::vector<float> linkRadii(links, size.radius * 2);
    std::vector<unsigned short> linkFlags(links, 1);
    std::vector<unsigned char> linkAreas(links, 0), linkWays(links, DT_OFFMESH_CON_BIDIR);
    std::vector<unsigned int> linkNumbers(links);

    dtNavMeshCreateParams params{};
    params.verts = mesh->verts;
    params.vertCount = mesh->nverts;
    params.polys = mesh->polys;
    params.polyAreas = mesh->areas;
    params.polyFlags = mesh->flags;
    params.polyCount = mesh->npolys;
    params.nvp = mesh->nvp;
    params.detailMeshes = detail->meshes;
    params.detailVerts = detail->verts;
    params.detailVertsCount = detail->nverts;
    params.detailTris = detail->tris;
    params.detailTriCount = detail->ntris;
    // Detour reads six floats for each link, so from and to must stay next to each other in
    // GroundPlan::Link.
    if (links > 0) params.offMeshConVerts = &ground.links[0].from.x;    // those that begin in another tile are left out
    params.offMeshConRad = linkRadii.data();
    params.offMeshConFlags = linkFlags.data();
    params.offMeshConAreas = linkAreas.data();
    params.offMeshConDir = linkWays.data();
    params.offMeshConUserID = linkNumbers.data();
    params.offMeshConCount = int(links);
    params.tileX = x;
    // Detour numbers tiles on the ground plane, so its y is z here.
    params.tileY = z;
    // In world units, unlike the config above, which counts cells.
    params.walkableHeight = size.height;
    params.walkableRadius = size.radius;
    params.walkableClimb = size.stepHeight;
    std::copy_n(mesh->bmin, 3, params.bmin);
    std::copy_n(mesh->bmax, 3, params.bmax);
    params.cs = params.ch = cell;
    params.buildBvTree = true;
    unsigned char* data = nullptr;
    int dataSize = 0;
    require(dtCreateNavMeshData(&params, &data, &dataSize), "its tile");
    // Detour allocated the data, so its own function must free it; the caller gets a copy.
    Made<unsigned char, dtFree> tile(data);
    // An upper bound: it counts all links of the plan, though the tile keeps only those that begin
    // in it.
    polygonCount = uint32_t(mesh->npolys + links);
    return Bytes(data, data + dataSize);
}

// Moving colliders aren't ground.
bool isGround(const Collider& collider) {
    // A collider with a RigidBody on its object or above it may move, and a CharacterController is
    // a figure itself.
    return collider.isEnabled() && !collider.isTrigger() && !collider.type().isA(CharacterController::staticType()) &&
           !collider.object().getInParents<RigidBody>();
}

void append(Bytes& bytes, const void* from, size_t size) {
    auto first = static_cast<const uint8_t*>(from);
    bytes.insert(bytes.end(), first, first + size);
}

}

GroundPlan groundOf(std::span<Object* const> objects, uint32_t layers) {
    GroundPlan ground;
    for (Object* top : objects) {
        top->visit([&](Object& object) {
            if (!object.isSwitchedOn()) return false;
            for (Component* component : object.components()) {
                // Links count on every layer; the mask applies to colliders alone.
                if (auto* link = dynamic_cast<NavigationLink*>(component))
                    ground.links.push_back({link->worldFrom(), link->worldTo()});
                auto* collider = dynamic_cast<Collider*>(component);
                if (!collider || !(layers & layerBit(object.layer())) || !isGround(*collider)) continue;
                std::vector<Vector3> triangles = collider->triangles();
                ground.triangles.insert(ground.triangles.end(), triangles.begin(), triangles.end());
            }
            return true;
        });
    }
    return ground;
}

Asset<NavigationMap> bake(const GroundPlan& ground, const WalkerSize& size) {
    Vector3 low(0), high(0);
    // Starts from a real point, so that a world far from zero doesn't stretch back to it. An empty
    // plan keeps the zeros and gets one tile, which stays unbaked.
    if (!ground.triangles.empty()) low = high = ground.triangles.front();
    for (const Vector3& point : ground.triangles) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    // Whole units keep the cells in line with the eighths of the world, as tiles and margins are
    // whole numbers of cells too.
    low = glm::floor(low) - 1.f;
    low.y += 0.001f;    // what lies on a boundary of the grid would count as the cell above
    float height = high.y - low.y + size.height + 1;
    // Ground from 0 to 40 along x has its low at -1, and 41 / 32 rounds up to 2 tiles.
    glm::ivec2 tiles = glm::ivec2(glm::ceil((Vector2(high.x, high.z) - Vector2(low.x, low.z)) / tileSize));

    std::vector<std::vector<int>> corners(size_t(tiles.x) * tiles.y);    // of the triangles of each tile
    for (size_t i = 0; i + 2 < ground.triangles.size(); i += 3) {
        const Vector3* triangle = &ground.triangles[i];
        // Must be no less than the margin in bakeTile, which is 0.625 by default and reaches 1 at
        // a radius of 0.625.
        constexpr float border = 1;
        auto tileOf = [&](Vector3 point) {
            return glm::ivec2(glm::floor((Vector2(point.x, point.z) - Vector2(low.x, low.z)) / tileSize));
        };
        // A triangle goes to every tile that its widened bounds touch. With low.x at -1, one from
        // 30.5 to 31 spans 29.5 to 32 and lands in tiles 0 and 1.
        glm::ivec2 from = tileOf(glm::min(glm::min(triangle[0], triangle[1]), triangle[2]) - border);
        glm::ivec2 to = tileOf(glm::max(glm::max(triangle[0], triangle[1]), triangle[2]) + border);
        for (int z = std::max(from.y, 0); z <= std::min(to.y, tiles.y - 1); ++z) {
            for (int x = std::max(from.x, 0); x <= std::min(to.x, tiles.x - 1); ++x) {
                for (int corner = 0; corner < 3; ++corner) corners[size_t(z) * tiles.x + x].push_back(int(i) + corner);
            }
        }
    }

    std::vector<Bytes> baked(corners.size());
    std::vector<uint32_t> polygons(corners.size(), 0);
    // Each thread draws the next tile number from here and writes only to the slots of that tile,
    // so the vectors need no lock.
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i = next++; i < corners.size(); i = next++) {
            if (!corners[i].empty())
                baked[i] = bakeTile(ground, corners[i], size, low, height, int(i) % tiles.x, int(i) / tiles.x, polygons[i]);
        }
    };
    // Declared after all that the threads use: if work throws on this thread, the futures are
    // destroyed first and wait for their threads.
    std::vector<std::future<void>> workers;
    // Counts from 1 because this thread works too: 8 cores and 20 tiles make 7 workers. If the
    // number of cores is unknown, it is 0 and this thread does everything.
    for (size_t i = 1; i < std::min<size_t>(std::thread::hardware_concurrency(), corners.size()); ++i)
        workers.push_back(std::async(std::launch::async, work));
    work();
    // Throws here what a worker threw.
    for (auto& worker : workers) worker.get();

    StoredMap header{StoredMap::rightMark, 0, low, tileSize, 0};
    Bytes tileBytes;
    // Goes by tile number, not by which thread was done first, so the order of the tiles doesn't
    // depend on timing.
    for (size_t i = 0; i < baked.size(); ++i) {
        if (baked[i].empty()) continue;
        ++header.tiles;
        header.mostPolygons = std::max(header.mostPolygons, polygons[i]);
        auto tileSize = uint32_t(baked[i].size());
        append(tileBytes, &tileSize, sizeof tileSize);
        append(tileBytes, baked[i].data(), baked[i].size());
    }
    Bytes stored;
    // Written only now, since the loop above has just completed its counts.
    append(stored, &header, sizeof header);
    append(stored, tileBytes.data(), tileBytes.size());
    return make<NavigationMap>(std::move(stored));
}

}

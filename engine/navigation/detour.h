#pragma once

// Only for this folder: others see no type of the navigation library.

#include "engine/navigation/NavigationMap.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>

namespace tess {

struct FreeDetour {
    void operator()(dtNavMesh* mesh) const { dtFreeNavMesh(mesh); }
    void operator()(dtNavMeshQuery* query) const { dtFreeNavMeshQuery(query); }
};

struct NavigationMap::Mesh {
    std::unique_ptr<dtNavMesh, FreeDetour> mesh;
    std::unique_ptr<dtNavMeshQuery, FreeDetour> query;

    struct Place {
        dtPolyRef polygon = 0;    // 0 when there is none
        Vector3 point{0};
    };
    Place nearest(Vector3 point, float radius, uint32_t areas = allAreas) const;
};

// A stored map: this, then for each tile its size in bytes and the tile.
struct StoredMap {
    uint32_t mark, tiles;
    Vector3 origin;
    float tileSize;
    uint32_t mostPolygons;                               // in a tile
    static constexpr uint32_t rightMark = 0x314d4e54;    // "TNM1"
};

void checkTile(std::span<const uint8_t> tile);    // throws when it is damaged

}

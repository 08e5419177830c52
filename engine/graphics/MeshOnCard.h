#pragma once

#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Mesh.h"

#include <array>

namespace tess {

// A vertex in the format of the graphics card.
struct CardVertex {
    Vector3 position;
    Vector2 uv{0};
    float tile = 0;
    int8_t normal[3] = {};
    uint8_t bone = 0;
    Color32 color;
};

// Triangles that are near each other, grouped by the side they face: +x −x +y −y +z −z, then all others.
struct MeshPart {
    static constexpr size_t sides = 7;
    Bounds bounds{};
    std::array<uint32_t, sides + 1> starts{};    // the first corner of each group, and the end of the last one
};

struct PreparedMesh {
    std::vector<CardVertex> vertices;
    std::vector<uint32_t> corners;
    std::vector<MeshPart> parts;    // a single one, unless the mesh is large
};
PreparedMesh prepare(const MeshArrays& arrays, std::span<const uint32_t> triangles, int tilesInRow);
// The corners of all triangles of a world of cubes, three for each. Their uv is a place within the tile.
std::vector<CardVertex> cornersInTiles(const MeshArrays& arrays, int tilesInRow);
// Prepares a shell: vertices at the same place share one normal that leads outwards.
PreparedMesh prepareShell(const MeshArrays& arrays, std::span<const uint32_t> triangles);

struct MeshOnCard {
    void send(const PreparedMesh& mesh, bool changesOften);

    GpuHandle layout, vertices, corners;
    std::vector<MeshPart> parts;
    uint64_t tiles = 0;    // the tiles in use, one bit each
    bool stale = true;
};

}

#include "engine/graphics/MeshOnCard.h"

#include "engine/graphics/blockFaces.h"
#include "engine/graphics/sendBuffer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <map>
#include <tuple>

namespace tess {

namespace {

size_t sideOf(Vector3 a, Vector3 b, Vector3 c) {
    Vector3 normal = normalized(glm::cross(b - a, c - a));
    for (int axis = 0; axis < 3; ++axis) {
        if (std::abs(normal[axis]) > 0.9999f) return size_t(axis * 2 + (normal[axis] < 0));
    }
    return MeshPart::sides - 1;
}

CardVertex vertexOf(const MeshArrays& mesh, uint32_t i) {
    CardVertex vertex;
    vertex.position = mesh.positions.at(i);
    if (i < mesh.uvs.size()) vertex.uv = mesh.uvs[i];
    if (i < mesh.colors.size()) vertex.color = mesh.colors[i];
    if (i < mesh.tiles.size()) vertex.tile = mesh.tiles[i];
    if (i < mesh.bones.size()) vertex.bone = mesh.bones[i];
    Vector3 normal = i < mesh.normals.size() ? glm::clamp(mesh.normals[i], -1.f, 1.f) : up;
    for (int axis = 0; axis < 3; ++axis) vertex.normal[axis] = int8_t(std::lround(normal[axis] * 127));
    return vertex;
}

// Turns atlas coordinates into a tile and a place within the tile.
void splitUv(std::span<CardVertex> corners, int tilesInRow) {
    Vector2 middle{0};
    for (const CardVertex& corner : corners) middle += corner.uv / float(corners.size());
    Vector2 tile = glm::clamp(glm::floor(middle * float(tilesInRow)), 0.f, tilesInRow - 1.f);
    for (CardVertex& corner : corners) {
        corner.uv = corner.uv * float(tilesInRow) - tile;
        corner.tile = tile.x + (tilesInRow - 1 - tile.y) * tilesInRow;
    }
}

void add(PreparedMesh& mesh, std::span<const CardVertex> shape) {
    uint32_t first = uint32_t(mesh.vertices.size());
    mesh.vertices.insert(mesh.vertices.end(), shape.begin(), shape.end());
    mesh.corners.insert(mesh.corners.end(), {first, first + 1, first + 2});
    if (shape.size() == 4) mesh.corners.insert(mesh.corners.end(), {first + 2, first + 3, first});
}

// Where a long side meets several short ones, rounding leaves pinholes. Faces that overlap by a hair's breadth close them.
void closeGaps(BlockFace& face) {
    constexpr float hair = 0.0003f;
    Vector3 places[4];
    for (int i = 0; i < 4; ++i) places[i] = face.corners[i].position;
    for (int i = 0; i < 4; ++i) {
        for (int neighbour : {(i + 1) % 4, (i + 3) % 4})
            face.corners[i].position += normalized(places[i] - places[neighbour]) * hair;
    }
}

void takeBlocks(PreparedMesh& mesh, const MeshArrays& arrays, std::span<const uint32_t> triangles, int tilesInRow) {
    std::vector<BlockFace> faces;
    // Two triangles form one face only if they agree in all values of their common corners.
    auto meet = [&](uint32_t a, uint32_t b) {
        auto same = [&](const auto& array) { return a >= array.size() || b >= array.size() || array[a] == array[b]; };
        return a == b || (same(arrays.positions) && same(arrays.normals) && same(arrays.uvs) && same(arrays.colors));
    };
    for (size_t i = 0; i < triangles.size(); i += 3) {
        const uint32_t* corner = &triangles[i];
        if (corner[0] == corner[1]) continue;
        if (i + 3 < triangles.size() && meet(corner[3], corner[2]) && meet(corner[5], corner[0])) {
            BlockFace& face = faces.emplace_back();
            for (int k = 0; k < 4; ++k) face.corners[k] = vertexOf(arrays, corner[k == 3 ? 4 : k]);
            splitUv(face.corners, tilesInRow);
            i += 3;
        } else {
            CardVertex triangle[] = {vertexOf(arrays, corner[0]), vertexOf(arrays, corner[1]), vertexOf(arrays, corner[2])};
            splitUv(triangle, tilesInRow);
            add(mesh, triangle);
        }
    }
    for (BlockFace& face : joinFaces(std::move(faces))) {
        closeGaps(face);
        add(mesh, face.corners);
    }
}

void sortTriangles(PreparedMesh& mesh) {
    constexpr float partSize = 4;    // in metres; smaller parts hide better behind walls, and take more draw calls
    struct Triangle {
        glm::ivec3 cell;
        size_t side, first;    // its first corner
        auto key() const { return std::tuple(cell.x, cell.z, cell.y, side, first); }
    };
    auto position = [&](size_t corner) { return mesh.vertices.at(mesh.corners[corner]).position; };
    auto boundsOf = [&](size_t begin, size_t end) {
        Vector3 low = position(begin), high = low;
        for (size_t i = begin + 1; i < end; ++i) {
            low = glm::min(low, position(i));
            high = glm::max(high, position(i));
        }
        return Bounds::between(low, high);
    };
    if (mesh.corners.empty()) return;
    const Vector3 size = boundsOf(0, mesh.corners.size()).size;
    const bool isLarge = std::max({size.x, size.y, size.z}) > 2 * partSize;
    std::vector<Triangle> triangles;
    for (size_t i = 0; i < mesh.corners.size(); i += 3) {
        const Vector3 a = position(i), b = position(i + 1), c = position(i + 2);
        triangles.push_back(
            {isLarge ? glm::ivec3(glm::floor((a + b + c) / (3 * partSize))) : glm::ivec3(0), sideOf(a, b, c), i});
    }
    std::ranges::sort(triangles, {}, &Triangle::key);

    std::vector<uint32_t> corners;
    for (size_t i = 0; i < triangles.size(); ++i) {
        if (i == 0 || triangles[i].cell != triangles[i - 1].cell) {
            mesh.parts.emplace_back().starts.fill(uint32_t(corners.size()));
        }
        const auto first = mesh.corners.begin() + std::ptrdiff_t(triangles[i].first);
        corners.insert(corners.end(), first, first + 3);
        auto& starts = mesh.parts.back().starts;
        std::fill(starts.begin() + std::ptrdiff_t(triangles[i].side) + 1, starts.end(), uint32_t(corners.size()));
    }
    mesh.corners = std::move(corners);
    for (MeshPart& part : mesh.parts) part.bounds = boundsOf(part.starts.front(), part.starts.back());
}

}

std::vector<CardVertex> cornersInTiles(const MeshArrays& arrays, int tilesInRow) {
    std::vector<CardVertex> corners;
    for (size_t i = 0; i + 2 < arrays.triangles.size(); i += 3) {
        for (int k = 0; k < 3; ++k) corners.push_back(vertexOf(arrays, arrays.triangles[i + k]));
        splitUv(std::span(corners).last(3), tilesInRow);
    }
    return corners;
}

PreparedMesh prepare(const MeshArrays& arrays, std::span<const uint32_t> triangles, int tilesInRow) {
    PreparedMesh mesh;
    if (tilesInRow && arrays.tiles.empty()) {
        takeBlocks(mesh, arrays, triangles, tilesInRow);
    } else {
        for (uint32_t i = 0; i < arrays.positions.size(); ++i) mesh.vertices.push_back(vertexOf(arrays, i));
        mesh.corners.assign(triangles.begin(), triangles.end());
    }
    sortTriangles(mesh);
    return mesh;
}

PreparedMesh prepareShell(const MeshArrays& arrays, std::span<const uint32_t> triangles) {
    PreparedMesh mesh = prepare(arrays, triangles, 0);
    auto corner = [](Vector3 place) {
        return std::tuple(std::lround(place.x * 500), std::lround(place.y * 500), std::lround(place.z * 500));
    };
    std::map<std::tuple<long, long, long>, Vector3> outwards;
    for (size_t i = 0; i < arrays.positions.size() && i < arrays.normals.size(); ++i) {
        Vector3 &sum = outwards.emplace(corner(arrays.positions[i]), Vector3(0)).first->second, normal = arrays.normals[i];
        sum += normal * std::max(0.f, 1 - glm::dot(sum, normal));    // parallel sides count once
    }
    for (CardVertex& vertex : mesh.vertices) {
        Vector3 out = glm::clamp(outwards[corner(vertex.position)], -1.f, 1.f);
        for (int axis = 0; axis < 3; ++axis) vertex.normal[axis] = int8_t(std::lround(out[axis] * 127));
    }
    return mesh;
}

void MeshOnCard::send(const PreparedMesh& mesh, bool changesOften) {
    bool isNew = !layout;
    if (isNew) {
        layout = GpuHandle(GpuHandle::Kind::vertexArray);
        vertices = GpuHandle(GpuHandle::Kind::buffer);
        corners = GpuHandle(GpuHandle::Kind::buffer);
    }
    glBindVertexArray(layout.id());
    glBindBuffer(GL_ARRAY_BUFFER, vertices.id());
    sendBuffer(GL_ARRAY_BUFFER, std::as_bytes(std::span(mesh.vertices)), changesOften);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners.id());
    sendBuffer(GL_ELEMENT_ARRAY_BUFFER, std::as_bytes(std::span(mesh.corners)), changesOften);
    if (isNew) {
        struct Input {
            int size;
            GLenum type;
            bool normalized;
            size_t offset;
        };
        const Input inputs[] = {{3, GL_FLOAT, false, offsetof(CardVertex, position)},
                                {3, GL_FLOAT, false, offsetof(CardVertex, uv)},
                                {3, GL_BYTE, true, offsetof(CardVertex, normal)},
                                {4, GL_UNSIGNED_BYTE, true, offsetof(CardVertex, color)},
                                {1, GL_UNSIGNED_BYTE, false, offsetof(CardVertex, bone)}};
        for (GLuint i = 0; i < std::size(inputs); ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribPointer(i, inputs[i].size, inputs[i].type, inputs[i].normalized, sizeof(CardVertex),
                                  reinterpret_cast<const void*>(inputs[i].offset));
        }
    }
    parts = mesh.parts;
    tiles = 0;
    for (const CardVertex& vertex : mesh.vertices) tiles |= uint64_t(1) << int(vertex.tile) % 64;
    stale = false;
}

}

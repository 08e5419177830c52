#include "game/world/shapes/CubeShape.h"

#include "game/world/Side.h"
#include "game/world/shapes/CubeSolid.h"

namespace tess {

namespace {

// Rotates about the vertical axis, from +x towards −z.
Vector3 turned(Vector3 v, int quarters) {
    for (; quarters; --quarters) v = {v.z, v.y, 0 - v.x};
    return v;
}

int turnedPart(int part, int quarters) {
    constexpr int next[] = {0, 1, Side::right, Side::left, Side::back, Side::front, CubeShape::inner};
    for (; quarters; --quarters) part = next[part];
    return part;
}

std::vector<uint32_t> trianglesOf(const SolidPart& part) {
    if (!part.triangles.empty()) return {part.triangles.begin(), part.triangles.end()};
    if (part.corners.size() == 3) return {0, 1, 2};
    std::vector<uint32_t> triangles;
    for (uint32_t i = 0; i < part.corners.size(); i += 4)
        triangles.insert(triangles.end(), {i, i + 1, i + 2, i + 2, i + 3, i});
    return triangles;
}

ShapePart makePart(const SolidPart& from, int quarters, Vector3 slant) {
    ShapePart part;
    part.triangles = trianglesOf(from);
    for (const auto& corner : from.corners) {
        part.points.push_back(turned({corner.x, corner.y, corner.z}, quarters));
        part.uvs.push_back({corner.u, corner.v});
    }
    part.normals.resize(part.points.size());
    for (size_t i = 0; i < part.triangles.size(); i += 3) {
        const uint32_t* corner = &part.triangles[i];
        Vector3 a = part.points[corner[0]], b = part.points[corner[1]], c = part.points[corner[2]];
        Vector3 normal = slant == zero ? normalized(glm::cross(b - a, c - a)) : turned(slant, quarters);
        for (int k = 0; k < 3; ++k) part.normals[corner[k]] = normal;
    }
    return part;
}

CubeShape makeShape(const CubeSolid& solid, int quarters) {
    CubeShape shape;
    for (int from = 0; from < 7; ++from) {
        int to = turnedPart(from, quarters);
        bool stays = solid.capStays && from < 2;
        shape.parts[to] = makePart(solid.parts[from], stays ? 0 : quarters, from == CubeShape::inner ? solid.slant : zero);
        if (from != CubeShape::inner) shape.likeNeighbourHides[to] = solid.likeNeighbourHides[from];
    }
    return shape;
}

std::vector<CubeShape> makeShapes() {
    constexpr size_t unturned = 4;
    std::vector<CubeShape> shapes;
    for (size_t i = 0; i < solids().size(); ++i) {
        shapes.push_back(makeShape(solids()[i], 0));
        if (i < unturned) continue;
        for (int quarters : {1, 3, 2}) shapes.push_back(makeShape(solids()[i], quarters));
    }
    return shapes;
}

}

const CubeShape& CubeShape::of(int data) {
    static const std::vector<CubeShape> shapes = makeShapes();
    return shapes[data < count ? data : 0];
}

}

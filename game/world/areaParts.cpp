#include "game/world/areaParts.h"

#include "game/world/Side.h"

#include <algorithm>

namespace tess {

float SlidingLayers::placeOf(int layer, float stillLayer, float opening) const {
    const float front = travel * (1 - opening);
    return stillLayer - static_cast<float>(towards) * std::min(front, static_cast<float>(layer));
}

MeshArrays boxOfCubes(Vector3 size, const std::array<uint8_t, 6>* tiles) {
    MeshArrays mesh;
    for (int side = 0; side < Side::count; ++side) {
        const Vector3 normal = Side::offset[side];
        const bool isLevel = normal.y != 0;
        const Vector3 upwards = isLevel ? forward : up, right = glm::cross(normal, upwards);
        const Vector2 extent(std::abs(glm::dot(right, size)), std::abs(glm::dot(upwards, size)));
        const auto first = static_cast<uint32_t>(mesh.positions.size());
        for (Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
            mesh.positions.push_back((normal + right * (corner.x * 2 - 1) + upwards * (corner.y * 2 - 1)) * size * 0.5f);
            mesh.normals.push_back(normal);
            mesh.uvs.push_back(corner * extent);
            if (tiles) mesh.tiles.push_back((*tiles)[static_cast<size_t>(side)]);
        }
        for (uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.triangles.push_back(first + corner);
    }
    return mesh;
}

}

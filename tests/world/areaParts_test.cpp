/*
 * Checks two helpers for the parts of areas: where the layers of a sliding door stand at a given
 * status, and the mesh of a box whose texture repeats once per cube.
 */
#include "game/world/areaParts.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(AreaParts, LayersGatherWhereTheDoorWithdraws) {
    const SlidingLayers rolling{1, 1, 3}, toTheWest{0, -1, 3};
    // Half shut, the layers spread over 3 * 0.5 = 1.5, and each goes as far as its index or that
    // limit: 8 - 0, 8 - 1, 8 - 1.5 and 8 - 1.5.
    const float half[] = {8, 7, 6.5f, 6.5f};
    for (int layer = 0; layer < 4; ++layer) {
        EXPECT_EQ(rolling.placeOf(layer, 8, 0.5f), half[layer]);
        EXPECT_EQ(rolling.placeOf(layer, 8, -1), 8.f - static_cast<float>(layer)) << "a wrong status shuts it";
        EXPECT_EQ(toTheWest.placeOf(layer, 10, 1), 10);
        EXPECT_EQ(toTheWest.placeOf(layer, 10, 0), 10.f + static_cast<float>(layer));
    }
}

TEST(AreaParts, ABoxShowsOneTileOnEachCube) {
    const MeshArrays box = boxOfCubes({3, 1, 2});
    for (size_t i = 0; i < box.triangles.size(); i += 3) {
        const Vector3 a = box.positions[box.triangles[i]], b = box.positions[box.triangles[i + 1]],
                      c = box.positions[box.triangles[i + 2]], normal = box.normals[box.triangles[i]];
        // The corners must run so that their cross product points along the normal, and the next
        // check needs the box to lie around the origin.
        EXPECT_GT(glm::dot(glm::cross(b - a, c - a), normal), 0);
        EXPECT_GT(glm::dot(a, normal), 0);
        const Vector2 u = box.uvs[box.triangles[i + 1]] - box.uvs[box.triangles[i]];
        EXPECT_FLOAT_EQ(glm::length(u), glm::length(b - a));
    }
}

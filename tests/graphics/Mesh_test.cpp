#include "engine/graphics/Mesh.h"

#include "engine/graphics/MeshOnCard.h"
#include "engine/graphics/Model.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace tess {

TEST(Mesh, ZerosAtTheEndStayInTheArraysAndCountForNothing) {
    Mesh mesh;
    mesh.setPositions({{5, 5, 5}, {5, 8, 5}, {7, 5, 5}, {}, {}});
    mesh.setTriangles({0, 1, 2, 0, 0, 0, 0, 0, 0});
    mesh.recomputeNormals();
    EXPECT_EQ(mesh.vertexCount(), 5u);
    EXPECT_EQ(mesh.usedTriangles().size(), 3u);
    EXPECT_EQ(mesh.bounds(), Bounds::between({5, 5, 5}, {7, 8, 5}));
    EXPECT_EQ(mesh.normals()[0], Vector3(0, 0, -1));
    EXPECT_EQ(mesh.normals()[4], zero);
}

TEST(Mesh, LargeTrianglesCountForMoreInNormals) {
    Mesh mesh;    // a large floor and a small wall share a corner
    mesh.setPositions({{0, 0, 0}, {0, 0, 4}, {4, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh.setTriangles({0, 1, 2, 0, 3, 4});
    mesh.recomputeNormals();
    EXPECT_GT(mesh.normals()[0].y, 0.99f);
    EXPECT_LT(mesh.normals()[0].z, 0);
}

// A floor of cubes with a tile of a 2 × 2 atlas on each.
MeshArrays floorOf(int width, const std::vector<int>& tiles) {
    MeshArrays mesh;
    for (int i = 0; i < int(tiles.size()); ++i) {
        float x = float(i % width), z = float(i / width), u = tiles[i] % 2 * 0.5f, v = 0.5f - tiles[i] / 2 * 0.5f;
        uint32_t first = uint32_t(mesh.positions.size());
        mesh.positions.insert(mesh.positions.end(), {{x, 0, z}, {x, 0, z + 1}, {x + 1, 0, z + 1}, {x + 1, 0, z}});
        mesh.uvs.insert(mesh.uvs.end(), {{u, v}, {u, v + 0.5f}, {u + 0.5f, v + 0.5f}, {u + 0.5f, v}});
        mesh.normals.resize(mesh.positions.size(), up);
        mesh.colors.resize(mesh.positions.size());
        for (uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.triangles.push_back(first + corner);
    }
    return mesh;
}

TEST(Mesh, EqualNeighboursOfABlockWorldAreDrawnAsOne) {
    MeshArrays even = floorOf(3, {1, 1, 1, 1, 1, 1});
    PreparedMesh one = prepare(even, even.triangles, 2);
    ASSERT_EQ(one.corners.size(), 6u);
    auto [low, high] = std::minmax_element(one.vertices.begin(), one.vertices.end(),
                                           [](auto& a, auto& b) { return a.uv.x + a.uv.y < b.uv.x + b.uv.y; });
    EXPECT_NEAR(high->uv.x - low->uv.x, 3, 1e-4f);    // the tile goes on, three times
    EXPECT_NEAR(high->position.x, 3, 1e-2f);
    EXPECT_EQ(low->tile, 1);

    MeshArrays pattern = floorOf(3, {1, 1, 2, 1, 1, 2});
    EXPECT_EQ(prepare(pattern, pattern.triangles, 2).corners.size(), 12u);
    MeshArrays shaded = even;
    shaded.colors[0].r = 100;    // one corner in the shade
    EXPECT_EQ(prepare(shaded, shaded.triangles, 2).corners.size(), 18u);
}

TEST(Model, PixelsPaintSidesAndTwinsAreMirrored) {
    Model model;
    model.paints = {{.name = "wall"}, {.name = "door"}};
    ModelBone arm{.name = "right", .twin = "left", .at = {1, 2, 0}};
    arm.box = {ModelBox{.at = {1, 1, 0}, .right = "d. .."}};
    model.bones = {arm};

    ASSERT_EQ(model.joints().size(), 2u);
    EXPECT_EQ(model.joints()[1].name, "left");
    EXPECT_EQ(model.joints()[1].at, Vector3(-1, 2, 0));
    EXPECT_EQ(model.bounds().size.x, 3);
    // The door is the upper front part of both outer sides: seen from +x the left edge is at the back.
    std::vector<Vector3> door[2];
    for (size_t i = 0; i < model.vertexCount(); ++i) {
        if (model.arrays().tiles[i] == 1) door[model.arrays().bones[i] - 1].push_back(model.positions()[i]);
    }
    ASSERT_EQ(door[0].size(), 4u);
    ASSERT_EQ(door[1].size(), 4u);
    for (Vector3 corner : door[0]) EXPECT_TRUE(corner.x > 1.49f && corner.y > 1.49f && corner.z < 0.01f);
    for (Vector3 corner : door[1]) EXPECT_TRUE(corner.x < -1.49f && corner.y > 1.49f && corner.z < 0.01f);

    Model broken;
    broken.boxes = {ModelBox{.paint = "roof"}};
    EXPECT_THROW(broken.loaded(), std::invalid_argument);
}

}

/*
 * Builds the meshes of column (0, 0) of small maps and checks which faces are drawn, in which
 * mesh, with which texture corners and at what height of water. Each test sets a few cubes in an
 * empty map, which meshesOf() turns into a world and then into meshes. Faces are counted by their
 * vertices, four to each.
 */
#include "game/world/GeometryGenerator.h"
#include "tests/world/WorldTest.h"

namespace tess {

namespace {

// Takes the map over, so each case needs a new one.
GeometryGenerator::Meshes meshesOf(MapFile map) {
    CubeWorld world = worldOf(std::move(map));
    CubeSets cubes(world);
    return GeometryGenerator(world, cubes).build(0, 0);
}

size_t facesIn(const GeometryGenerator::Meshes& meshes, CubeMesh mesh) { return meshes[int(mesh)].positions.size() / 4; }

}

// Two cubes side by side, each with a type and a shape: how many of their faces are drawn.
TEST(GeometryGenerator, neighboursHideFaces) {
    struct Case {
        const char* what;
        int firstType, firstShape, secondType, secondShape;
        size_t solid, transparent;
    };
    // Two cubes have 12 faces. Like neighbours lose the two that touch, which leaves 10. Between
    // solid and glass only the glass loses one, 6 + 5, because the solid face is seen through it.
    // Two kinds of glass, or a cube beside a slab, lose none.
    const Case cases[] = {{"solid ones", 3, 0, 5, 0, 10, 0},
                          {"solid and glass", 3, 0, 64, 0, 6, 5},
                          {"the same glass", 64, 0, 64, 0, 0, 10},
                          {"two kinds of glass", 64, 0, 65, 0, 0, 12},
                          {"cube and slab", 3, 0, 3, 1, 12, 0},
                          {"like slabs", 3, 1, 5, 1, 10, 0},
                          {"an unknown shape is a cube", 3, 0, 3, 99, 10, 0}};
    for (const Case& test : cases) {
        MapFile map = emptyMap(16, 16, 16);
        map.world.grid.set(5, 5, 5, test.firstType, test.firstShape);
        map.world.grid.set(6, 5, 5, test.secondType, test.secondShape);
        auto meshes = meshesOf(std::move(map));
        EXPECT_EQ(facesIn(meshes, CubeMesh::solid), test.solid) << test.what;
        EXPECT_EQ(facesIn(meshes, CubeMesh::transparent), test.transparent) << test.what;
    }
}

TEST(GeometryGenerator, sortsCubesByMaterialAndLeavesOutTheRim) {
    MapFile map = emptyMap(20, 8, 16);
    map.world.grid.set(0, 0, 0, 3);    // three of its sides look out of the world
    map.world.grid.set(4, 4, 4, 130);
    map.world.grid.set(8, 4, 4, 129);
    map.world.grid.set(12, 4, 4, 155);    // stands for an item
    map.world.grid.set(17, 4, 4, 3);      // in no whole column
    auto meshes = meshesOf(std::move(map));
    // These are the three inward faces of the cube in the corner; the item and the cube at x = 17
    // add none.
    EXPECT_EQ(facesIn(meshes, CubeMesh::solid), 3u);
    EXPECT_EQ(facesIn(meshes, CubeMesh::moreSolid), 6u);
    const MeshArrays& lava = meshes[int(CubeMesh::lava)];
    ASSERT_EQ(lava.uvs.size(), 24u);
    // The first lava face spans the whole texture from 0 to 1 instead of one tile.
    EXPECT_EQ(std::vector(lava.uvs.begin(), lava.uvs.begin() + 4), (std::vector<Vector2>{{0, 0}, {0, 1}, {1, 1}, {1, 0}}));
}

TEST(GeometryGenerator, cubesShowTheTilesOfTheirSides) {
    MapFile map = emptyMap(16, 16, 16);
    map.world.grid.set(4, 4, 4, 1);
    // Held by value, since the meshes it is taken from are a temporary that ends with this
    // statement.
    MeshArrays mesh = meshesOf(std::move(map))[int(CubeMesh::solid)];
    ASSERT_EQ(mesh.uvs.size(), 24u);
    for (size_t i = 0; i < mesh.uvs.size(); i += 4) {
        // Type 1 shows tile 1 on top, 3 below and 2 on its four sides.
        int tile = mesh.normals[i].y > 0 ? 1 : mesh.normals[i].y < 0 ? 3 : 2;
        for (int corner = 0; corner < 4; ++corner) EXPECT_EQ(mesh.uvs[i + corner], tileCorner(tile, corner));
        // Cubes are centred on whole coordinates, so a face lies 0.5 from the centre along its
        // normal.
        EXPECT_EQ(glm::dot(mesh.positions[i] - Vector3(4), mesh.normals[i]), 0.5f);
    }
    // Eight tiles make a row, counted from 0 at the top: 9 is column 1 of row 1, so u begins at 1
    // / 8 and v at 1 - 2 / 8 = 0.75.
    EXPECT_EQ(tileCorner(9, 0), Vector2(0.125f, 0.75f));
    EXPECT_EQ(tileCorner(9, 2), Vector2(0.25f, 0.875f));
}

TEST(GeometryGenerator, waterSlopesToItsLevel) {
    // Gives the height of the surface above the cell's bottom at 4.5, at the corner of cell (5, 5,
    // 5) that towards points to, or -1 if no upward vertex is there. Comparing exactly works
    // because halves are exact in a float.
    auto topOf = [](std::vector<std::pair<Cell, int>> water, Vector2 towards) {
        MapFile map = emptyMap(16, 16, 16);
        for (auto [cell, level] : water) map.world.grid.set(cell.x, cell.y, cell.z, 128, level);
        MeshArrays mesh = meshesOf(std::move(map))[int(CubeMesh::water)];
        for (size_t i = 0; i < mesh.positions.size(); ++i) {
            if (mesh.normals[i] == up && Vector2(mesh.positions[i].x, mesh.positions[i].z) == Vector2(5) + towards * 0.5f)
                return mesh.positions[i].y - 4.5f;
        }
        return -1.f;
    };
    EXPECT_EQ(topOf({{{5, 5, 5}, 7}}, {1, 1}), 1);
    EXPECT_EQ(topOf({{{5, 5, 5}, 0}}, {1, 1}), 0);
    // A full neighbour, level 7, raises the shared corner to 1 instead of the mean of 3 and 7.
    EXPECT_EQ(topOf({{{5, 5, 5}, 3}, {{6, 5, 5}, 7}}, {1, -1}), 1);
    EXPECT_NEAR(topOf({{{5, 5, 5}, 3}, {{6, 5, 5}, 7}}, {-1, 1}), 3 / 7.f, 1e-6f);
    // With no full cell the corner takes the mean of the water around it: (3 + 6 + 3) / 3 = 4.
    EXPECT_NEAR(topOf({{{5, 5, 5}, 3}, {{6, 5, 5}, 6}, {{6, 5, 6}, 3}}, {1, 1}), 4 / 7.f, 1e-6f);

    MapFile map = emptyMap(16, 16, 16);
    for (int y : {4, 5, 6}) map.world.grid.set(5, y, 5, 128, 1);
    map.world.grid.set(6, 5, 5, 3);
    map.world.grid.set(4, 5, 5, 3, 2);    // a slab does not hide it
    MeshArrays fall = meshesOf(std::move(map))[int(CubeMesh::water)];
    // Stacked water has no faces inside: one top, one bottom and 4 * 3 sides, less the one against
    // the solid cube, make 13.
    EXPECT_EQ(fall.positions.size(), (2 + 4 * 3 - 1) * 4u);
    EXPECT_EQ(fall.triangles.size(), fall.positions.size() * 3);    // both sides of each face
}

}

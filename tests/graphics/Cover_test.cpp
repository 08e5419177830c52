#include "engine/graphics/Cover.h"

#include <gtest/gtest.h>

#include <set>

using namespace tess;

namespace {

// A wall of cubes, 10 metres in front of the eye, 12 wide and 8 high, without those cubes.
Asset<Mesh> wall(const std::set<std::pair<int, int>>& missing = {}) {
    MeshArrays mesh;
    for (int x = -6; x < 6; ++x) {
        for (int y = -4; y < 4; ++y) {
            if (missing.contains({x, y})) continue;
            const auto first = uint32_t(mesh.positions.size());
            for (Vector2 corner : {Vector2(0, 0), {0, 1}, {1, 1}, {1, 0}})
                mesh.positions.push_back({float(x) + corner.x - 0.5f, float(y) + corner.y - 0.5f, 10});
            for (uint32_t corner : {0, 1, 2, 2, 3, 0}) mesh.triangles.push_back(first + corner);
        }
    }
    return make<Mesh>(std::move(mesh));
}

bool isHidden(const std::vector<Wall>& walls, const Bounds& bounds, Vector3 eye = zero, Vector3 way = forward) {
    const Matrix4 pose = poseMatrix(eye, way == forward ? noRotation : rotationAbout(up, 180), one);
    static Cover cover;
    cover.begin(View(glm::inverse(pose), perspective(60, 16 / 9.f, 0.1f, 500), eye, way));
    cover.add(walls, Matrix4(1));
    return cover.hides(bounds);
}

}

TEST(Cover, AWallHidesWhatIsWhollyBehindIt) {
    const std::vector<Wall> walls = wallsOf(*wall());
    ASSERT_EQ(walls.size(), 1u);
    EXPECT_EQ(walls[0].area, 12 * 8);
    EXPECT_TRUE(isHidden(walls, {{0, 0, 20}, {8, 4, 4}}));
    EXPECT_FALSE(isHidden(walls, {{0, 0, 8}, {1, 1, 1}}));     // before the wall
    EXPECT_FALSE(isHidden(walls, {{0, 0, 10}, {1, 1, 0}}));    // a mark on the wall
    EXPECT_FALSE(isHidden(walls, {{0, 9, 20}, {4, 4, 4}}));    // looks out above it
    // Seen from behind, the wall has no side.
    EXPECT_FALSE(isHidden(walls, {{0, 0, 20}, {8, 4, 4}}, {0, 0, 40}, -forward));
    EXPECT_FALSE(isHidden(walls, {{0, 0, 20}, {8, 4, 4}}, {0, 0, 9.92f}));    // the camera cuts the wall off
    EXPECT_FALSE(isHidden({}, {{0, 0, 20}, {8, 4, 4}}));
}

TEST(Cover, AHoleOfOneCubeShowsWhatIsBehindIt) {
    const std::vector<Wall> walls = wallsOf(*wall({{1, 0}}));
    EXPECT_FALSE(isHidden(walls, {{2, 0, 20}, {1, 1, 1}}));
    EXPECT_FALSE(isHidden(walls, {{0, 0, 20}, {8, 4, 4}}));
    EXPECT_TRUE(isHidden(walls, {{-6, 0, 20}, {4, 4, 4}}));
}

// Maps are built with few triangles, which needn't form rectangles.
TEST(Cover, TrianglesOfAnyShapeMakeAWall) {
    MeshArrays mesh;
    mesh.positions = {{1, 2, 10}, {-6, -4, 10}, {-6, 4, 10}, {3, 4, 10}, {6, 4, 10}, {6, -4, 10}};
    for (Vector3& corner : mesh.positions) corner -= Vector3(0.5f, 0.5f, 0);
    mesh.triangles = {0, 1, 2, 0, 2, 3, 0, 3, 4, 0, 4, 5, 0, 5, 1};
    const std::vector<Wall> walls = wallsOf(*make<Mesh>(mesh));
    ASSERT_EQ(walls.size(), 1u);
    EXPECT_EQ(walls[0].area, 12 * 8);

    mesh.triangles.resize(12);    // without the lowest triangle
    const std::vector<Wall> rest = wallsOf(*make<Mesh>(mesh));
    EXPECT_TRUE(isHidden(rest, {{-8, 5, 20}, {2, 2, 2}}));
    EXPECT_FALSE(isHidden(rest, {{0, -6, 20}, {2, 2, 2}}));
}

#include "engine/graphics/blockFaces.h"

#include <gtest/gtest.h>

namespace tess {

// The top of a cube at (x, 0, 0), with the light on its left and its right edge.
static BlockFace top(float x, float tile, uint8_t left = 255, uint8_t right = 255) {
    BlockFace face;
    Vector2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i) {
        const uint8_t light = corners[i].x == 0 ? left : right;
        face.corners[i] = {{x + corners[i].x, 0, corners[i].y}, corners[i], tile, {0, 127, 0}, 0,
                           {light, light, light, 255}};
    }
    return face;
}

TEST(blockFaces, joinOnlyWhereTileAndLightGoOn) {
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 1), top(2, 1)}).size(), 1u);
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 2)}).size(), 2u);
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 1, 90, 90)}).size(), 2u);
    EXPECT_EQ(joinFaces({top(0, 1), top(2, 1)}).size(), 2u);
}

TEST(blockFaces, joinWhereLightFallsEvenly) {
    const std::vector<BlockFace> even = joinFaces({top(0, 1, 200, 184), top(1, 1, 184, 168), top(2, 1, 168, 152)});
    ASSERT_EQ(even.size(), 1u);
    EXPECT_EQ(even[0].corners[0].color.r, 200);
    EXPECT_EQ(even[0].corners[3].color.r, 152);
    EXPECT_EQ(joinFaces({top(0, 1, 200, 184), top(1, 1, 184, 140)}).size(), 2u);
    EXPECT_EQ(joinFaces({top(0, 1, 200, 184), top(1, 1, 184, 200)}).size(), 2u);
}

}

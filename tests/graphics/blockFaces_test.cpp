#include "engine/graphics/blockFaces.h"

#include <gtest/gtest.h>

namespace tess {

// The top of a cube at (x, 0, 0).
static BlockFace top(float x, float tile, uint8_t light = 255) {
    BlockFace face;
    Vector2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (int i = 0; i < 4; ++i)
        face.corners[i] = {{x + corners[i].x, 0, corners[i].y}, corners[i], tile, {0, 127, 0}, 0,
                           {light, light, light, 255}};
    return face;
}

TEST(blockFaces, joinOnlyWhereTileAndLightGoOn) {
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 1), top(2, 1)}).size(), 1u);
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 2)}).size(), 2u);
    EXPECT_EQ(joinFaces({top(0, 1), top(1, 1, 90)}).size(), 2u);
    EXPECT_EQ(joinFaces({top(0, 1), top(2, 1)}).size(), 2u);
}

}

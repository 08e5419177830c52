#include "engine/graphics/Spot.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Spot, IsFullInTheMiddleAndClearAtTheRimOfEachFrame) {
    Spot spot;
    spot.setPixels(16);
    spot.setFrames(3);
    spot.noise = 0.3f;
    const Picture& picture = spot.picture();
    EXPECT_EQ(picture.width, 48);
    for (int frame = 0; frame < 3; ++frame) {
        EXPECT_GT(picture.at(frame * 16 + 8, 8).a, 150);
        EXPECT_EQ(picture.at(frame * 16, 0).a, 0);
        EXPECT_EQ(picture.at(frame * 16 + 15, 15).a, 0);
    }
}

TEST(Texture, ItsOutlineLeavesOutClearCorners) {
    Picture picture(10, 10, {0, 0, 0, 0});
    picture.set(2, 5, {});
    picture.set(5, 3, {});
    Texture texture(picture);
    texture.smooth = false;
    const Texture::Outline expected = {Vector2(0.2f, 0.5f), {0.4f, 0.3f}, {0.6f, 0.3f}, {0.6f, 0.3f},
                                       {0.6f, 0.4f},        {0.4f, 0.6f}, {0.2f, 0.6f}, {0.2f, 0.6f}};
    for (size_t i = 0; i < expected.size(); ++i) {
        EXPECT_NEAR(texture.outline()[i].x, expected[i].x, 1e-5f) << i;
        EXPECT_NEAR(texture.outline()[i].y, expected[i].y, 1e-5f) << i;
    }
}

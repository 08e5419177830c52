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

#include "game/core/GameUtils.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(GameUtils, WallsTakeTheirPartOfAnExplosion) {
    auto wall = [](float degrees, float distance) {
        RayHit hit;
        hit.normal = rotationFromAngles({0, degrees, 0}) * -forward;
        hit.point = forward * distance;
        return hit;
    };
    struct {
        std::vector<RayHit> walls;
        float left;
    } cases[] = {{{}, 1},
                 {{wall(0, 5)}, 0},
                 {{wall(60, 5)}, 0.5f},
                 {{wall(60, 5), wall(-70, 6)}, 0.25f},
                 {{wall(60, 0.9f)}, 0},
                 {{wall(85, 5)}, 1}};
    for (const auto& [walls, left] : cases) EXPECT_EQ(GameUtils::coverFactor(zero, forward * 10.f, walls, 1), left);
}

TEST(GameUtils, LayersAndColours) {
    Object top("top");
    Object& child = top.addChild("child");
    child.addChild("grandchild").setLayer(9);
    GameUtils::SetChildLayersRecursively(top, "8");
    EXPECT_EQ(top.layer(), 0);
    EXPECT_EQ(GameUtils::FindLayerRecursively(top, 8), child);
    child.setLayer(9);
    GameUtils::ChangeLayersRecursively(top, "8", "10");
    EXPECT_EQ(child.layer(), 9);
    EXPECT_EQ(child.child(0).layer(), 10);
    EXPECT_EQ(GameUtils::HexColor({1, 0, 0, 0.5f}), "FF0000");
}

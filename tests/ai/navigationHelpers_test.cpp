#include "game/ai/AnimatedNavLink.h"
#include "game/ai/LinksRoot.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

class NavigationHelpers : public SceneTest {};

TEST_F(NavigationHelpers, ALinkIsCrossedWithTheMotionOfItsNearerEnd) {
    AnimatedNavLink& link = object("Gap").add<AnimatedNavLink>();
    link.transform().setPosition({10, 0, 0});
    link.from = {0, 0, -2};
    link.to = {0, 1, 2};
    link.animation_FromStart = "leap";
    link.animation_FromEnd = "drop";
    EXPECT_EQ(link.GetAnimName({10, 0, -3}), "leap");
    EXPECT_EQ(link.GetAnimName({10, 1, 3}), "drop");
}

TEST_F(NavigationHelpers, TheFirstRowThatIsSteepAndLongEnoughNamesTheMotion) {
    auto clip = [](const char* name) {
        auto made = make<AnimationClip>();
        made->setPath(name);
        return made;
    };
    LinksRoot& root = object("Links").add<LinksRoot>();
    root.anims = {{.angl = 30, .animDist = {{clip("step"), 2}, {clip("leap"), 5}}},
                  {.angl = 60, .animDist = {{clip("climb"), 4}}}};
    EXPECT_EQ(root.GetAnimationName(3, 20), "leap");
    EXPECT_EQ(root.GetAnimationName(3, 40), "climb");
    EXPECT_EQ(root.GetAnimationName(3, 70), "") << "too steep";
    EXPECT_EQ(root.GetAnimationName(6, 20), "") << "too long";
}

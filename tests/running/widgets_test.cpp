#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Widgets, TheStyleGuideWorksWithMouseFingerAndKeys) {
    RunningGame game("samples/widgets", {"--size", "1024x768"});
    game.say("click volume");
    EXPECT_NEAR(std::stof(game.say("get volume:Slider.value")), 0.5f, 0.001f);
    game.say("tap rain");
    EXPECT_EQ(game.say("get rain:Toggle.value"), "true");

    game.say("click nickname");
    game.say("press Backspace");
    game.say("type ы!");
    EXPECT_EQ(game.say("get nickname:TextInput.value"), "Text inpuы!");

    game.say("drag \"Selected row\" 0 100");
    EXPECT_EQ(game.say("get rooms/view/item[2]:Toggle.value"), "true") << "a drag is no click";
    EXPECT_NE(game.say("get rooms/view:object.position"), "0 0 0");
    game.say("click \"The last one\"");
    EXPECT_EQ(game.say("get rooms/view/item[2]:Toggle.value"), "false");

    game.say("click \"DIALOG\"");
    EXPECT_TRUE(game.ask("click \"PLAY\"").find("is covered by") != std::string::npos);
    game.say("click \"STAY\"");
    game.say("click \"PLAY\"");
    EXPECT_EQ(game.quit(), 0);
}

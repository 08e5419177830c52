#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Figure, WalksJumpsAndShootsAsKeysAndMouseSay) {
    RunningGame game("samples/animation");
    game.say("press W");
    game.say("press Mouse0");
    ASSERT_TRUE(soon([&] { return game.say("call Figure States") == "move rifle upright aim recoil"; }));
    game.say("until Figure:object.position != 0 0 0 5");
    game.say("press Space");
    ASSERT_TRUE(soon([&] { return game.say("call Figure States").starts_with("jump"); }));
    game.say("look 300 0");
    EXPECT_NE(game.say("get Figure:object.rotation"), "0 0 0");
    EXPECT_EQ(game.quit(), 0);
}

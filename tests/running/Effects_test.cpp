#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Effects, AButtonOfTheSampleLetsOffOneThatRemovesItself) {
    RunningGame game("samples/effects");
    EXPECT_NE(game.ask("find blood(copy)").find("error"), std::string::npos);
    game.say("touch 0 100 238");
    game.say("touch 0 up");
    game.say("wait 0.1");
    game.say("find blood(copy)");
    game.say("wait 1.5");
    EXPECT_NE(game.ask("find blood(copy)").find("error"), std::string::npos);
    EXPECT_EQ(game.quit(), 0);
}

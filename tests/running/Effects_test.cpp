#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Effects, AButtonOfTheSampleLetsOffOneThatRemovesItself) {
    RunningGame game("samples/effects");
    EXPECT_NE(game.ask("find blood(copy)").find("error"), std::string::npos);
    game.say("touch 0 100 238");
    game.say("touch 0 up");
    game.say("until blood(copy):object.active true 3");
    game.awaitEndOf("blood(copy)");
    EXPECT_EQ(game.quit(), 0);
}

#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Physics, ABombKnocksDownWhoStandsNearAndTheyGetUp) {
    RunningGame game("samples/physics");
    game.say("call Figure/neck Throw");
    game.say("until Dummy[1]:Ragdoll.ragdolled true 5");
    game.say("until Dummy[1]:Ragdoll.ragdolled false 8");
    game.say("set Figure:object.position 4.8,0,-1");
    game.say("until Doormat/Lamp:object.active true 1");
    EXPECT_EQ(game.quit(), 0);
}

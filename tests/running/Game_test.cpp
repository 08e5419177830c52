#include "tests/running/RunningGame.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Game, ShowsTheFirstSampleAndAnswersTheDriver) {
    RunningGame game("samples/hello");
    EXPECT_EQ(game.say("get Tower:Turntable.speed"), "20");
    game.say("set Tower:object.position 0 1 0");
    EXPECT_EQ(game.say("get Tower:object.position"), "0 1 0");
    EXPECT_EQ(game.ask("get Tower:Turntable.sped"), "error Turntable has no field sped");
    EXPECT_EQ(game.ask("find Nobody"), "error there is no object Nobody");

    game.say("until Tower:Turntable.speed 20 1");
    game.say("until Tower:Turntable.speed >= 19.5 1");
    const std::string before = game.say("get Tower:object.rotation");
    EXPECT_NE(game.say("until Tower:object.rotation != " + before + " 1"), before);
    EXPECT_EQ(game.ask("until Tower:Turntable.speed >= 21 0.1"), "error after that time it is 20");
    EXPECT_EQ(game.ask("until Tower:Turntable.speed != 20 0.1"), "error after that time it is 20");
    EXPECT_TRUE(game.ask("until Nobody:object.active != true 0.1").starts_with("error")) << "nothing is no other value";

    Picture picture = game.picture();
    EXPECT_EQ(picture.width, 640);
    Color32 sky = picture.at(320, 350), ground = picture.at(320, 10);
    EXPECT_TRUE(sky.b > sky.r && sky.b > 200) << "the sky is blue";
    EXPECT_TRUE(ground.g > ground.r && ground.g > ground.b) << "the ground is green";
    EXPECT_EQ(game.quit(), 0);
}

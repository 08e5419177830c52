#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

using namespace tess;
using fight::Player;

namespace {

// A player who chooses a mission on its page and plays it.
struct Hero : Player {
    using Player::Player;
    void open(int mission) {
        goHome();
        game.click("missions");
        game.click("all/mission_item(copy)[" + std::to_string(mission - 10) + "]");
    }
    void play(int mission) {
        open(mission);
        game.click("playMission");
        arrive(1);
    }
    // Over the results and the reward, home.
    std::string takeReward() {
        game.say("until dialog_results:object.active true 20");
        const std::string title = game.say("get dialog_results/column/band/column/title:Label.text");
        game.click("dialog_results/column/box/leave");
        game.click("takeReward");
        goHome();
        return title;
    }
    std::string money() { return game.say("get Profile:GameParamsScript.playerMoney"); }
};

}

TEST(MissionsLong, AWayOutIsFoundAndPaidOnce) {
    ServerProcess server;
    Hero ann(server, "ann");
    ann.play(11);
    ann.game.say("call " + ann.own + " Teleport 186,15,16");
    EXPECT_EQ(ann.takeReward(), "MISSION ACCOMPLISHED");
    EXPECT_EQ(ann.money(), "550");
    ann.open(12);
    EXPECT_EQ(ann.game.say("get all/mission_item(copy)[1]/view/done:object.active"), "true");
    EXPECT_EQ(ann.game.say("get playMission:object.active"), "true") << "the next one is open";
    EXPECT_EQ(ann.game.say("get mission/closed:object.active"), "false");
    EXPECT_EQ(ann.game.quit(), 0);
}

#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

#include <ctime>

using namespace tess;
using fight::Player;

namespace {

std::string money(Player& player) { return player.game.say("get Profile:GameParamsScript.playerMoney"); }

}

TEST(TasksLong, WhatIsDoneInABattleIsPaidOnceAtHome) {
    ServerProcess server;
    constexpr int64_t day = 86400, turns = 4;    // the goals of the day take turns; the first ones are wanted here
    const int64_t today = std::time(nullptr) / day;
    server.command("pass " + std::to_string((turns - today % turns) % turns * day));
    Player bob(server, "bob");
    {
        Player ann(server, "ann");
        ann.play();
        ann.arrive(1);
        bob.play();
        for (Player* player : {&ann, &bob}) player->arrive(2);
        bob.outliveProtection();
        constexpr int rifle = 3;
        for (int i = 0; i < 5; ++i) {
            ASSERT_TRUE(ann.kill(bob, rifle));
            if (i == 0) ann.game.say("until tasks/taskCount/count:Label.text 4 3");    // more kills for the story
            bob.rise();
        }
        ann.leave();
        EXPECT_EQ(ann.game.say("get today/goal1/row/open/progress:Label.text"), "5/10");
        EXPECT_EQ(money(ann), "500");
        ann.game.click("today/goal2/row/take");
        ann.game.say("until Profile:GameParamsScript.playerMoney 600 5");

        ann.game.click("today");
        ann.game.click("task_item(copy)[1]");
        ann.game.click("dialog_task/window/row/takeReward");
        for (const char* gift : {"frag_grenade", "medkit"}) {
            ann.game.say(std::string("until dialog_casegift/window/box/picture:Sprite.sprite ") + gift + " 5");
            ann.game.click("dialog_casegift/window/row/button");
        }
        ann.game.say("until dialog_task:object.active false 5");
    }
    RunningGame later("Entry", {"--server", server.address(""), "--settings", (server.folder / "ann").string()});
    later.say("until home:object.active true 20");
    EXPECT_EQ(later.say("get Profile:GameParamsScript.playerMoney"), "600");
    EXPECT_EQ(later.say("get today/goal1/row/open/progress:Label.text"), "5/10");
    EXPECT_EQ(later.say("get today/goal2/row/done:object.active"), "true");
}

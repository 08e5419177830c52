#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

#include <future>

using namespace tess;
using fight::Player;

namespace {

// A player who chooses a mission on its page and plays it.
struct Hero : Player {
    using Player::Player;
    void open(int mission) {
        goHome();
        game.click("missions");
        choose(mission);
    }
    void choose(int mission) { game.click("all/mission_item(copy)[" + std::to_string(mission - 10) + "]"); }
    void play(int mission, int players = 1) {
        open(mission);
        game.say("call missions_menu onPlay");
        arrive(players);
    }
    // All of them, for 1000 coins each, which the server gives him first.
    void openAll(ServerProcess& server, int account) {
        goHome();
        const std::string coins = "set " + std::to_string(account) + " money ";
        server.command(coins + "4500");
        for (const char* button : {"optionsTab", "\"SIGN OUT\"", "guest"}) game.click(button);
        goHome();
        open(12);
        for (int mission = 12; mission <= 15; ++mission) {
            choose(mission);
            game.click("openMission");
            game.click("dialog_unlock_mission/window/row/pay");
            game.say("until playMission:object.active true 10");
        }
        game.click("homeTab");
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
    // Goes after the monsters until the mission is over.
    void hunt() {
        soon([&] { return !game.ask("hunt 5").starts_with("ok") || battle("gameProcess") != "1"; }, 240);
    }
    void reachExit() {
        walk("183,15,16");
        run("190,16,16", "dialog_results:object.active true 5");
    }
    std::string money() { return game.say("get Profile:GameParamsScript.playerMoney"); }
};

}

TEST(MissionsLong, AWayOutIsFoundAndPaidOnce) {
    ServerProcess server;
    Hero ann(server, "ann");
    ann.play(11);
    ann.reachExit();
    EXPECT_EQ(ann.takeReward(), "MISSION ACCOMPLISHED");
    EXPECT_EQ(ann.money(), "550");
    ann.open(12);
    EXPECT_EQ(ann.game.say("get all/mission_item(copy)[1]/view/done:object.active"), "true");
    EXPECT_EQ(ann.game.say("get playMission:object.active"), "true") << "the next one is open";
    EXPECT_EQ(ann.game.say("get mission/closed:object.active"), "false");
    EXPECT_EQ(ann.game.quit(), 0);
}

TEST(MissionsLong, WhoLiesDeadAtTheEndHasNotHeldThePlace) {
    ServerProcess server;
    Hero ann(server, "ann");
    ann.openAll(server, 1);
    ann.play(12);
    ann.endIn(3);
    ann.die();
    EXPECT_EQ(ann.readResults().substr(0, 15), "NOBODY SURVIVED");
    EXPECT_EQ(ann.money(), "500");
    ann.play(12);
    ann.endIn(1);
    EXPECT_EQ(ann.takeReward(), "MISSION ACCOMPLISHED");
    EXPECT_EQ(ann.money(), "560");
}

TEST(MissionsLong, TheLastTrainWaitsForNobody) {
    ServerProcess server;
    Hero ann(server, "ann"), bob(server, "bob");
    ann.openAll(server, 1);    // bob follows her into a mission that isn't open to him
    ann.open(15);
    ann.game.say("call missions_menu onPlay");
    bob.play(15, 2);
    ann.arrive(2);
    ann.reachExit();
    EXPECT_EQ(ann.takeReward(), "MISSION ACCOMPLISHED");
    EXPECT_EQ(ann.money(), "600");
    bob.endIn(1);
    EXPECT_EQ(bob.readResults().substr(0, 10), "TIME IS UP");
    EXPECT_EQ(bob.money(), "500");
}

TEST(MissionsLong, MonstersAreTakenOutTogetherInTime) {
    ServerProcess server;
    Hero ann(server, "ann"), bob(server, "bob");
    ann.openAll(server, 1);
    bob.openAll(server, 2);
    ann.play(14);
    ann.endIn(1);
    EXPECT_EQ(ann.readResults().substr(0, 10), "TIME IS UP");
    ann.play(14);
    bob.play(14, 2);
    auto other = std::async([&] { bob.hunt(); });
    ann.hunt();
    other.get();
    for (Hero* hero : {&ann, &bob}) {
        EXPECT_EQ(hero->takeReward(), "MISSION ACCOMPLISHED");
        EXPECT_EQ(hero->money(), "580");
    }
}

TEST(MissionsLong, AQuarterIsCleanedUp) {
    ServerProcess server;
    Hero ann(server, "ann");
    ann.openAll(server, 1);
    ann.play(13);
    ann.hunt();
    EXPECT_EQ(ann.takeReward(), "MISSION ACCOMPLISHED");
    EXPECT_EQ(ann.money(), "560");
}

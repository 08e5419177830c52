#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

using namespace tess;
using fight::Player;

namespace {

// Cards from the collection to a battle, and to the next start.
class CardsLong : public testing::Test {
protected:
    static void wear(RunningGame& game, int place, const std::string& card) {
        game.click("card" + std::to_string(place));
        game.click("Select_cards_menu/cards/view/" + card);
        game.click("select");
        game.say("until char_menu:object.active true 10");
    }

    ServerProcess server;
};

}

TEST_F(CardsLong, WhatACharacterWearsCountsInHisBattlesAndStaysOn) {
    {
        Player ann(server, "ann");
        ann.goHome();
        EXPECT_EQ(ann.game.quit(), 0);
    }
    constexpr int thickSkin = 4, strongArm = 9, springs = 10, top = 4;
    server.command("set 1 l0 9");
    for (int card : {thickSkin, strongArm, springs}) server.command("set 1 m" + std::to_string(card * 5 + top) + " 1");
    {
        RunningGame game("Entry", {"--server", server.address(""), "--settings", (server.folder / "ann").string()});
        game.click("charactersTab");
        wear(game, 1, "thick_skin5");
        wear(game, 2, "strong_arm5");
        wear(game, 3, "springs5");
        EXPECT_EQ(game.quit(), 0);
    }
    RunningGame game("Entry", {"--server", server.address(""), "--settings", (server.folder / "ann").string()});
    game.click("charactersTab");
    EXPECT_EQ(game.say("get char_menu/facts/view/card/health/change:Label.text"), "[58C96B]+50[-]");
    game.say("set Profile:GameParamsScript.glory 100");
    game.say("call UI QuickPlayType 2 1 false");
    game.say("until Player(copy):PlayerScript.initialized true 30");
    EXPECT_EQ(game.say("get Player(copy):PlayerScript.maxHealth"), "250");
}

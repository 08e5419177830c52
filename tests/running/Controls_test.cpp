#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

using namespace tess;

namespace {

// Where the fire button stands, from the middle of a screen that is 2 high.
Vector2 fireButton(RunningGame& game, const std::string& object) {
    std::istringstream place(game.restOf(object));
    Vector2 found{};
    place >> found.x >> found.y;
    return found;
}

}

TEST(ControlsLong, TouchButtonsStayWhereTheyWerePut) {
    ServerProcess server;
    const std::vector<std::string> phone{"--server", server.address(""), "--settings", (server.folder / "ann").string(),
                                         "--phone",  "--size",           "844x390"};
    Vector2 before, after;
    {
        RunningGame game("Entry", phone);
        game.click("guest");
        game.say("until home:object.active true 20");
        game.click("nameOk");
        game.say("call Menu OpenPage controls_menu");
        before = fireButton(game, "controls_menu/group/fire");
        game.say("drag controls_menu/group/fire -120 60");
        after = fireButton(game, "controls_menu/group/fire");
        EXPECT_GT(glm::length(after - before), 0.3f);
        game.click("homeTab");
    }
    RunningGame game("Entry", phone);
    game.say("until home:object.active true 20");
    game.say("call Menu OpenPage controls_menu");
    constexpr float unit = 2.f / 600;
    EXPECT_LT(glm::length(fireButton(game, "controls_menu/group/fire") - after), 3 * unit) << "whole units are kept";
    game.click("homeTab");
    game.say("set Profile:GameParamsScript.glory 100");
    game.say("call UI QuickPlayType 2 1 false");
    game.say("until Battle:BattleControllerScript.gameProcess 1 30");
    EXPECT_LT(glm::length(fireButton(game, "fire") - after), 3 * unit) << "in battle";
}

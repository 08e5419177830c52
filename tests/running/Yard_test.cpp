#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// Players who come through the front door of the game, on one server.
class YardLong : public testing::Test {
protected:
    std::unique_ptr<RunningGame> signIn(const std::string& player) {
        auto game =
            std::make_unique<RunningGame>("Entry", std::vector<std::string>{"--server", server.address(""), "--settings",
                                                                            (server.folder / player).string()});
        game->click("guest");
        return game;
    }
    static void play(RunningGame& game) {
        game.say("until home:object.active true 20");
        game.say("call UI QuickPlayType 2 1 false");
    }
    static std::string avatar(RunningGame& game, bool own) {
        bool firstIsOwn = game.say("get Player(copy)[1]:PlayerScript.type") == "0";
        return firstIsOwn == own ? "Player(copy)[1]" : "Player(copy)[2]";
    }

    ServerProcess server;
};

}

TEST_F(YardLong, TwoPlayersMeet) {
    auto ann = signIn("ann"), bob = signIn("bob");
    play(*ann);
    ann->say("until Player(copy):PlayerScript.initialized true 30");
    play(*bob);
    for (RunningGame* game : {ann.get(), bob.get()}) {
        game->say("until Player(copy)[2]:PlayerScript.initialized true 30");
        EXPECT_EQ(game->say("scene"), "Yard");
    }

    const std::string own = avatar(*ann, true), seen = avatar(*bob, false);
    const std::string before = bob->say("get " + seen + ":object.position");
    ann->say("press LeftControl");
    ann->say("press S");
    bob->say("until " + seen + ":PlayerScript.crouches true 2");
    ann->say("release S");
    ann->say("release LeftControl");
    EXPECT_NE(bob->say("get " + seen + ":object.position"), before);

    ann->say("press Escape");
    ann->say("release Escape");
    ann->click("leaveBattle");
    ann->click("leaveNow");
    bob->say("until Battle:BattleControllerScript.currentNumPlayers 1 5");
    ann->click("optionsTab");
    ann->click("\"SIGN OUT\"");
    ann->click("guest");
    play(*ann);
    ann->say("until Player(copy)[2]:PlayerScript.initialized true 30");
}

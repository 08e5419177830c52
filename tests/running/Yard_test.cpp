#include "tests/running/Fighter.h"

using namespace tess;
using fight::Player;

using YardLong = fight::Battles;

TEST_F(YardLong, TwoPlayersMeet) {
    Player &ann = meet("ann"), &bob = meet("bob");
    ann.arrive(2);
    for (auto& player : players) EXPECT_EQ(player->game.say("scene"), "Yard");

    const std::string seen = bob.copyOf(ann), before = bob.placeOf(seen);
    ann.game.say("press LeftControl");
    ann.game.say("press S");
    bob.game.say("until " + seen + ":PlayerScript.crouches true 2");
    ann.game.say("release S");
    ann.game.say("release LeftControl");
    EXPECT_NE(bob.placeOf(seen), before);

    ann.leave();
    bob.game.say("until Battle:BattleControllerScript.currentNumPlayers 1 5");
    ann.game.click("optionsTab");
    ann.game.click("\"SIGN OUT\"");
    ann.game.click("guest");
    ann.play();
    ann.arrive(2);
}

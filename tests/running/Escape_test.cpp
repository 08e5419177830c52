#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <memory>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

TEST(EscapeLong, WhoFallsTurnsAndTheLastOneInTheStreetEndsIt) {
    ServerProcess server;
    std::vector<std::unique_ptr<Player>> players;
    for (const char* name : {"ann", "bob", "cid"}) {
        Player& player = *players.emplace_back(std::make_unique<Player>(server, name));
        player.game.say("until home:object.active true 20");
        player.game.say("set Profile:GameParamsScript.glory 100");
        player.game.say("call UI QuickPlayType 12 4 false");
        player.arrive(static_cast<int>(players.size()));
        player.set("health", 1'000'000);
    }
    Player &ann = *players[0], &bob = *players[1], &cid = *players[2];
    const std::string street = "187,15.6,16";
    for (Player* player : {&ann, &bob, &cid}) player->game.say("until Monster_Zombie(copy)[1]:ZombieScript.health 60 30");

    ann.game.say("call " + ann.own + " Teleport " + street);
    bob.game.say("call " + bob.own + " Die 0 0 false -6 0");
    bob.game.say("until " + bob.own + ":PlayerScript.team 0 8");
    EXPECT_EQ(cid.battle("gameProcess"), "1") << "somebody is still on his way";
    players.erase(players.begin());    // the master has got away and leaves
    cid.game.say("wait 2");
    cid.game.say("call " + cid.own + " Teleport " + street);
    for (Player* player : {&bob, &cid}) EXPECT_THAT(player->readResults(), HasSubstr("SURVIVORS"));
}

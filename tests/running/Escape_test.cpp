#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <memory>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

TEST(EscapeLong, WhoFallsTurnsAndTheLastOneInTheStreetEndsIt) {
    ServerProcess server;
    std::vector<std::unique_ptr<Player>> players;
    auto enter = [&](const char* name) -> Player& {
        Player& player = *players.emplace_back(std::make_unique<Player>(server, name));
        player.game.say("until home:object.active true 20");
        player.game.say("set Profile:GameParamsScript.glory 100");
        player.game.say("call UI QuickPlayType 12 4 false");
        player.arrive(static_cast<int>(players.size()));
        player.set("health", 1'000'000);
        return player;
    };
    Player &ann = enter("ann"), &bob = enter("bob"), &cid = enter("cid");
    const std::string street = "187,15.6,16";
    for (Player* player : {&ann, &bob, &cid}) player->game.say("until Monster_Zombie(copy)[1]:ZombieScript.health 60 30");

    constexpr int revolver = 12;
    cid.game.say("call " + cid.own + " GetNewWeapon " + std::to_string(revolver) + " 10 -1");
    cid.game.say("cut 7");
    Player& dan = enter("dan");
    cid.game.say("until Battle:BattleControllerScript.isReconnecting true 20");
    cid.game.say("until Battle:BattleControllerScript.isReconnecting false 20");
    EXPECT_EQ(cid.get("currentWeapon"), std::to_string(revolver)) << "he can't find it a second time";
    cid.set("health", 1'000'000);
    for (Player* player : {&ann, &bob, &cid, &dan}) {
        player->game.say("until Battle:BattleControllerScript.teamScore [0, 4, 0, 0] 10");
        player->game.say("until Battle:EscapeController.curentCheckPoint 1 20");
    }

    // Nobody escapes right after a jump across the map.
    for (Player* player : {&ann, &cid, &dan}) player->game.say("call " + player->own + " Teleport 183,15.6,16");
    ann.game.say("wait 13");
    ann.game.say("call " + ann.own + " Teleport " + street);
    bob.game.say("call " + bob.own + " Die 0 0 false -6 0");
    bob.game.say("until " + bob.own + ":PlayerScript.team 0 8");
    EXPECT_EQ(cid.battle("gameProcess"), "1") << "somebody is still on his way";
    const std::string left = cid.timeLeft();
    players.erase(players.begin());    // the master has got away and leaves
    cid.game.say("until row/timer/time:Label.text != " + left + " 10");
    EXPECT_LT(cid.timeLeft(), left) << "the next one goes on with the time and the gates";
    for (Player* player : {&bob, &cid, &dan}) {
        EXPECT_EQ(player->game.say("get Battle:EscapeController.curentCheckPoint"), "1");
        player->game.say("until Battle:BattleControllerScript.teamScore [1, 2, 0, 0] 10");
    }
    for (Player* player : {&cid, &dan}) player->game.say("call " + player->own + " Teleport " + street);
    for (Player* player : {&bob, &cid, &dan}) EXPECT_THAT(player->readResults(), HasSubstr("SURVIVORS"));
}

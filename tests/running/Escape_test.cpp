#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

using namespace tess;
using fight::Player;
using testing::HasSubstr;

using EscapeLong = fight::Battles;

TEST_F(EscapeLong, WhoFallsTurnsAndOneInTheStreetHasWonForAll) {
    auto join = [&](const char* name) -> Player& {
        Player& player = meet(name, GameType::escape, 4);
        player.set("health", 1'000'000);
        return player;
    };
    Player &ann = join("ann"), &bob = join("bob"), &cid = join("cid");
    for (Player* player : {&ann, &bob, &cid}) player->game.say("until Monster_Zombie(copy)[1]:ZombieScript.health 60 30");

    // A gun from the floor is still there after a lost connection. It has to lie before the first gate, which is shut.
    constexpr float firstGate = 45;
    int near = 1;
    auto gunOnFloor = [&] { return "WeaponDrop(copy)[" + std::to_string(near) + "]"; };
    while (cid.place(gunOnFloor()).x > firstGate) ++near;
    const std::string blade = cid.get("currentWeapon");
    cid.walk(cid.placeOf(gunOnFloor()));
    cid.press("E");
    const std::string gun = cid.await("currentWeapon", "!= " + blade);
    cid.game.say("cut 7");
    Player& dan = join("dan");
    cid.awaitReturn();
    cid.arrive(4);
    EXPECT_EQ(cid.get("currentWeapon"), gun) << "he can't find it a second time";
    cid.set("health", 1'000'000);
    for (Player* player : {&ann, &bob, &cid, &dan}) {
        player->game.say("until Battle:BattleControllerScript.teamScore [0, 4, 0, 0] 10");
        player->game.say("until Battle:EscapeController.curentCheckPoint 2 55");
    }
    const std::string lastGate = "140,5,16";
    auto escape = [](Player& player) {
        player.walk("183,15,16");
        player.run("190,16,16", player.own + ":PlayerScript.dead true 5");
    };
    together({&ann, &cid, &dan}, [&](Player& player) {
        player.walk(lastGate);
        player.game.say("until Battle:EscapeController.curentCheckPoint 3 70");
    });
    escape(ann);
    bob.die();
    bob.game.say("until " + bob.own + ":PlayerScript.team 0 8");
    EXPECT_EQ(cid.battle("gameProcess"), "1") << "somebody is still on his way";
    const std::string left = cid.timeLeft();
    players.erase(players.begin());    // the master has got away and leaves
    cid.game.say("until row/timer/time:Label.text != " + left + " 10");
    EXPECT_LT(cid.timeLeft(), left) << "the next one goes on with the time and the gates";
    for (Player* player : {&bob, &cid, &dan}) {
        EXPECT_EQ(player->game.say("get Battle:EscapeController.curentCheckPoint"), "3");
        player->game.say("until Battle:BattleControllerScript.teamScore [1, 2, 0, 0] 10");
    }
    for (Player* player : {&cid, &dan}) player->die();
    for (Player* player : {&bob, &cid, &dan}) EXPECT_THAT(player->readResults(), HasSubstr("SURVIVORS")) << "ann got away";
}

#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <future>

using namespace tess;
using fight::Player;
using testing::AllOf, testing::HasSubstr, testing::Not;

namespace {

class FightLong : public testing::Test {
protected:
    static void meet(Player& first, Player& second) {
        first.play();
        first.game.say("until Player(copy):PlayerScript.initialized true 30");
        second.play();
        for (Player* player : {&first, &second}) player->arrive(2);
        second.outliveProtection();
    }

    ServerProcess server;
};

}

TEST_F(FightLong, EachWeaponKillsUntilTheTimeIsOver) {
    Player ann(server, "ann"), bob(server, "bob");
    meet(ann, bob);
    int kills = 0;
    for (int weapon : {8, 1, 12, 13, 3, 2, 5, 4}) {
        EXPECT_TRUE(ann.kill(bob, weapon)) << "weapon " << weapon;
        EXPECT_EQ(ann.get("frags"), std::to_string(++kills));
        bob.rise();
        EXPECT_EQ(bob.get("health"), bob.get("maxHealth"));
    }
    for (Player* player : {&ann, &bob}) player->endIn(3);
    EXPECT_THAT(ann.readResults(), HasSubstr("Place 1 of 2"));    // and leaves at once
    EXPECT_THAT(bob.readResults(), HasSubstr("Place 2 of 2"));
}

TEST_F(FightLong, ABattleGoesOnWhoeverComesAndGoes) {
    Player ann(server, "ann"), bob(server, "bob"), cid(server, "cid");
    Player* players[] = {&ann, &bob, &cid};
    for (int i = 0; i < 3; ++i) {
        players[i]->play();
        players[i]->arrive(i + 1);
    }
    for (Player* player : players) player->arrive(3);
    ann.outliveProtection();
    EXPECT_TRUE(cid.kill(bob, 3));

    // The master leaves, and comes back as a guest of the next one.
    ann.leave();
    bob.game.say("until Battle:BattleControllerScript.currentNumPlayers 2 5");
    EXPECT_THAT(bob.chat(), HasSubstr("Player 1 has left"));
    const std::string end = bob.battle("gameEndTime");
    for (Player* player : {&bob, &cid})    // a newcomer believes most members
        player->game.say("set Battle:BattleControllerScript.gameEndTime " + std::to_string(std::stoi(end) - 120));
    ann.play();
    ann.arrive(3);
    ASSERT_TRUE(soon([&] { return ann.timeLeft().starts_with("02:"); })) << "the time of the others";
    EXPECT_THAT(cid.chat(), HasSubstr("Player 1 has joined"));

    // Two lose their connection: one waits, the other one has enough of it.
    for (Player* player : {&bob, &cid}) player->game.say("cut 16");
    for (Player* player : {&bob, &cid}) player->game.say("until dialog_disconnect:object.active true 25");
    bob.press("Escape");
    bob.leave();
    cid.game.say("until dialog_disconnect:object.active false 40");
    cid.arrive(3);
    EXPECT_EQ(cid.get("frags"), "1");
    for (Player* player : {&ann, &cid}) player->endIn(2);
    for (Player* player : {&ann, &cid}) player->readResults();
}

TEST_F(FightLong, ThingsInTheQuickSlotsHelpAndHurt) {
    Player ann(server, "ann"), bob(server, "bob");
    meet(ann, bob);

    const int full = bob.health();
    bob.game.say("set " + bob.own + ":PlayerScript.health 30");
    bob.press("X");
    bob.await("health", 30 + full / 5);    // second wind
    bob.press("X");
    bob.press("5");
    bob.await("health", 30 + full / 5 + 50);    // the card rests, the medkit is there

    bob.outliveProtection();    // by the card
    ann.stand("48,6,20", 0, 8);
    ann.awaitTrustOf(bob);
    ann.press("4");
    bob.jump(ann.restOf("Grenade_Frag(copy)"));
    bob.await("dead", "true");
    ann.game.say("until " + ann.own + ":PlayerScript.frags 1 2");
}

TEST_F(FightLong, WhoChooseTheSameSideAtOnceMeetAsOpponents) {
    Player ann(server, "ann"), bob(server, "bob");
    ann.chooseTeams();
    ann.game.say("until redJoin:object.active true 30");
    bob.chooseTeams();
    bob.game.say("until redJoin:object.active true 30");
    auto other = std::async([&] { bob.game.click("redJoin"); });
    ann.game.click("redJoin");
    other.get();
    for (Player* player : {&ann, &bob}) player->arrive(2);
    EXPECT_NE(ann.get("team"), bob.get("team"));
}

TEST_F(FightLong, TeamsFightForPoints) {
    Player ann(server, "ann"), bob(server, "bob"), cid(server, "cid");
    Player* players[] = {&ann, &bob, &cid};
    ann.chooseTeams();
    ann.game.say("until redJoin:object.active true 30");
    const std::string end = ann.battle("gameEndTime");
    ann.game.say("set Battle:BattleControllerScript.gameEndTime " + std::to_string(std::stoi(end) - 300));
    bob.chooseTeams();
    bob.game.click("blueJoin");
    bob.arrive(1);
    EXPECT_THAT(bob.timeLeft(), HasSubstr("04:")) << "the clock runs while the master chooses his side";
    ann.game.click("redJoin");
    cid.chooseTeams();
    cid.game.click("redJoin");
    for (Player* player : players) player->arrive(3);
    ann.outliveProtection();
    EXPECT_FALSE(ann.kill(cid, 3, 20)) << "they are mates";
    cid.rise();
    EXPECT_TRUE(ann.kill(bob, 3));
    for (Player* player : players) EXPECT_EQ(player->battle("teamScore"), "[1, 0, 0, 0]");

    for (const char* key : {"Return", "T"}) {
        ann.press(key);
        ann.game.say(std::string("type to ") + (*key == 'T' ? "mates" : "all"));
        ann.press("Return");
    }
    ASSERT_TRUE(soon([&] { return cid.chat().find("to mates") != std::string::npos; }));
    EXPECT_THAT(cid.chat(), HasSubstr("to all"));
    EXPECT_THAT(bob.chat(), AllOf(HasSubstr("to all"), Not(HasSubstr("to mates"))));

    for (const char* key : {"Return", "Escape"}) {
        ann.press(key);
        ann.game.await("get chat:HUDChat.isChat", *key == 'R' ? "true" : "false");
    }
    EXPECT_EQ(ann.game.say("get menu:object.active"), "false") << "the key has ended the typing";

    // One more kill, and red has enough.
    for (Player* player : players) player->game.say("set Battle:BattleControllerScript.teamScore[0] 249");
    bob.rise();
    ann.aimAt(bob, 3);
    ann.game.say("press Mouse0");
    for (Player* player : players) EXPECT_THAT(player->readResults(), HasSubstr("RED WINS"));
}

TEST_F(FightLong, GunsLieAboutAndGrenadesHurtTheirOwners) {
    Player ann(server, "ann"), bob(server, "bob");
    meet(ann, bob);

    constexpr int revolver = 12;
    ann.stand("65,7.6,30", 270, 0);
    ann.game.say("call " + ann.own + " GetNewWeapon " + std::to_string(revolver) + " 10 -1");
    EXPECT_EQ(ann.get("currentWeapon"), "12");
    EXPECT_EQ(ann.get("clips[12]"), "6");
    EXPECT_EQ(ann.get("bullets[12]"), "4");
    bob.stand("59,7.6,30", 90, 0);
    bob.awaitTrustOf(ann);    // she takes no word of it before
    bob.walk(bob.restOf("WeaponDrop(copy)"));
    bob.game.say("until activity:object.active true 5");
    bob.press("E");
    bob.await("bullets[1]", 108);    // he has the same pistol, and takes the rounds of the other one
    ann.game.awaitEndOf("WeaponDrop(copy)");

    bob.stand("45,7.6,30", 90, 0);
    ann.game.say("set " + ann.own + ":PlayerScript.rotationY -80");
    ann.press("4");
    ann.game.say("until " + ann.own + ":PlayerScript.deadTimes 1 6");
    EXPECT_EQ(ann.get("frags"), "0");
    EXPECT_EQ(bob.get("health"), bob.get("maxHealth"));
}

TEST_F(FightLong, WhoWatchesHasNoAvatar) {
    Player ann(server, "ann"), bob(server, "bob");
    ann.game.click("playTab");
    ann.game.say("call UI createPrivate Ann 4 1 sesame true");
    ann.game.say("until start:object.active true 20");
    bob.game.click("playTab");
    bob.game.say("until UI:OnlineManager.rooms[0].roomPassword * 20");
    bob.game.say("call UI joinRoom " + bob.game.say("get UI:OnlineManager.rooms[0].name") + " sesame");
    bob.game.say("until start:object.active false 20");
    ann.game.click("start");
    bob.arrive(1);
    ann.game.say("until Player(copy):PlayerScript.initialized true 20");
    ann.game.say("wait 1");    // a battle without an avatar would end by then
    EXPECT_EQ(ann.battle("ps"), "");
    EXPECT_EQ(ann.battle("gameProcess"), "1") << "the battle goes on all the same";
    ann.leave();
    ann.chooseTeams();
    ann.game.click("redJoin");    // only he watched who was asked to
    ann.arrive(1);
}

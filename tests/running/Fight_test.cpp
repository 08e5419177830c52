#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <algorithm>

using namespace tess;
using testing::AllOf, testing::HasSubstr, testing::Not;

namespace {

// One of several players who fight in Yard.
class Player {
public:
    Player(const ServerProcess& server, const std::string& name)
        : game("Entry", {"--server", server.address(""), "--settings", (server.folder / name).string()}) {
        game.click("guest");
    }

    void arrive(int players) {
        game.say("until Player(copy)[" + std::to_string(players) + "]:PlayerScript.initialized true 30");
        for (int i = 1; i <= players; ++i) {
            own = "Player(copy)[" + std::to_string(i) + "]";
            if (get("type") == "0") break;
        }
    }
    std::string get(const std::string& field) { return game.say("get " + own + ":PlayerScript." + field); }
    std::string battle(const std::string& field) { return game.say("get Battle:BattleControllerScript." + field); }

    // The other one stands before the muzzle.
    bool kill(Player& victim, int weapon) {
        game.say("call " + own + " Teleport 65,7.6,49");
        victim.game.say("call " + victim.own + " Teleport 65,7.6,50.5");
        game.say("set " + own + ":PlayerScript.rotationX 0");
        game.say("set " + own + ":PlayerScript.rotationY -8");
        game.say("call " + own + " ChangeWeapon " + std::to_string(weapon) + " -1");
        game.say("wait 0.5");
        const std::string deaths = victim.get("deadTimes");
        for (int shot = 0; shot < 20 && victim.get("deadTimes") == deaths; ++shot) {
            game.say("press Mouse0");
            game.say("wait 0.05");
            game.say("release Mouse0");
            game.say("wait 0.2");
        }
        return victim.get("deadTimes") != deaths;
    }
    void press(const std::string& key) {
        for (const char* command : {"press ", "wait 0.1", "release "}) game.say(command + (*command == 'w' ? "" : key));
    }
    int health() { return std::stoi(get("health")); }
    void rise() {
        game.say("call " + own + " Respawn");
        game.say("wait 3.2");    // until it can be hurt again
    }

    void stand(const std::string& place, int yaw, int pitch) {
        game.say("call " + own + " Teleport " + place);
        game.say("set " + own + ":PlayerScript.rotationX " + std::to_string(yaw));
        game.say("set " + own + ":PlayerScript.rotationY " + std::to_string(pitch));
    }

    RunningGame game;
    std::string own;
};

class FightLong : public testing::Test {
protected:
    ServerProcess server;
};

}

TEST_F(FightLong, EachWeaponKillsUntilTheTimeIsOver) {
    Player ann(server, "ann"), bob(server, "bob");
    ann.game.click("play");
    ann.game.say("until Player(copy):PlayerScript.initialized true 30");
    bob.game.click("play");
    for (Player* player : {&ann, &bob}) player->arrive(2);
    bob.game.say("wait 3.2");
    int kills = 0;
    for (int weapon : {8, 1, 12, 13, 3, 2, 5, 4}) {
        EXPECT_TRUE(ann.kill(bob, weapon)) << "weapon " << weapon;
        EXPECT_EQ(ann.get("frags"), std::to_string(++kills));
        bob.rise();
        EXPECT_EQ(bob.get("health"), bob.get("maxHealth"));
    }
    for (Player* player : {&ann, &bob}) {
        player->game.say("set Battle:BattleControllerScript.gameEndTime 1");
        player->game.say("until home:object.active true 20");
    }
}

TEST_F(FightLong, ThingsInTheQuickSlotsHelpAndHurt) {
    Player ann(server, "ann"), bob(server, "bob");
    ann.game.click("play");
    ann.game.say("until Player(copy):PlayerScript.initialized true 30");
    bob.game.click("play");
    for (Player* player : {&ann, &bob}) player->arrive(2);
    bob.game.say("wait 3.2");

    const int full = bob.health();
    bob.game.say("set " + bob.own + ":PlayerScript.health 30");
    bob.press("X");
    bob.game.say("wait 0.2");
    EXPECT_EQ(bob.health(), 30 + full / 5) << "second wind";
    bob.press("X");
    bob.press("5");
    bob.game.say("wait 0.2");
    EXPECT_EQ(bob.health(), 30 + full / 5 + 50) << "the card rests, the medkit is there";

    bob.game.say("wait 3");    // the card protects for a while
    ann.game.say("call " + ann.own + " Teleport 48,6,20");
    ann.game.say("set " + ann.own + ":PlayerScript.rotationX 0");
    ann.game.say("set " + ann.own + ":PlayerScript.rotationY 8");
    ann.press("4");
    ann.game.say("wait 3");
    std::string place = ann.game.say("get Grenade_Frag(copy):object.position");
    std::replace(place.begin(), place.end(), ' ', ',');
    bob.game.say("call " + bob.own + " Teleport " + place);
    bob.game.say("until " + bob.own + ":PlayerScript.dead true 4");
    ann.game.say("until " + ann.own + ":PlayerScript.frags 1 2");
}

TEST_F(FightLong, TeamsFightForPoints) {
    Player ann(server, "ann"), bob(server, "bob"), cid(server, "cid");
    Player* players[] = {&ann, &bob, &cid};
    const char* sides[] = {"redJoin", "blueJoin", "redJoin"};
    for (int i = 0; i < 3; ++i) {
        players[i]->game.click("playTab");
        players[i]->game.click("teams");
        players[i]->game.click("playMode");
        players[i]->game.click(sides[i]);
        players[i]->arrive(i + 1);
    }
    for (Player* player : players) player->arrive(3);
    ann.game.say("wait 3.2");
    EXPECT_FALSE(ann.kill(cid, 3)) << "they are mates";
    cid.rise();
    EXPECT_TRUE(ann.kill(bob, 3));
    for (Player* player : players) EXPECT_EQ(player->battle("teamScore"), "[1, 0, 0, 0]");

    for (const char* key : {"Return", "T"}) {
        for (const char* command : {"press ", "release "}) ann.game.say(command + std::string(key));
        ann.game.say(std::string("type to ") + (*key == 'T' ? "mates" : "all"));
        for (const char* command : {"press ", "release "}) ann.game.say(command + std::string("Return"));
        ann.game.say("wait 0.3");
    }
    auto chat = [](Player& player) { return player.game.say("get group/lines:Label.text"); };
    EXPECT_THAT(chat(cid), AllOf(HasSubstr("to all"), HasSubstr("to mates")));
    EXPECT_THAT(chat(bob), AllOf(HasSubstr("to all"), Not(HasSubstr("to mates"))));

    for (const char* key : {"Return", "Escape"}) {
        for (const char* command : {"press ", "release "}) ann.game.say(command + std::string(key));
        ann.game.say("wait 0.1");
        EXPECT_EQ(ann.game.say("get chat:HUDChat.isChat"), *key == 'R' ? "true" : "false");
    }
    EXPECT_EQ(ann.game.say("get menu:object.active"), "false") << "the key has ended the typing";
}

TEST_F(FightLong, GunsLieAboutAndGrenadesHurtTheirOwners) {
    Player ann(server, "ann"), bob(server, "bob");
    ann.game.click("play");
    ann.game.say("until Player(copy):PlayerScript.initialized true 30");
    bob.game.click("play");
    for (Player* player : {&ann, &bob}) player->arrive(2);
    bob.game.say("wait 3.2");

    constexpr int revolver = 12;
    ann.stand("65,7.6,30", 270, 0);
    ann.game.say("call " + ann.own + " GetNewWeapon " + std::to_string(revolver) + " 10 -1");
    EXPECT_EQ(ann.get("currentWeapon"), "12");
    EXPECT_EQ(ann.get("clips[12]"), "6");
    EXPECT_EQ(ann.get("bullets[12]"), "4");
    bob.game.say("wait 1.2");
    bob.stand("64.5,7.6,30", 90, 0);
    bob.game.say("wait 0.3");
    bob.press("E");
    bob.game.say("wait 0.2");
    EXPECT_EQ(bob.get("bullets[3]"), "210") << "he has the same rifle, and takes the rounds of the other one";
    EXPECT_THAT(ann.game.ask("find WeaponDrop(copy)"), HasSubstr("error"));

    bob.stand("45,7.6,30", 90, 0);
    ann.game.say("set " + ann.own + ":PlayerScript.rotationY -80");
    ann.press("4");
    ann.game.say("until " + ann.own + ":PlayerScript.deadTimes 1 6");
    EXPECT_EQ(ann.get("frags"), "0");
    EXPECT_EQ(bob.get("health"), bob.get("maxHealth"));
}

#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

using namespace tess;
using fight::Player;

namespace {

class PeopleLong : public testing::Test {
protected:
    PeopleLong() {
        int account = 0;
        for (Player* player : {&ann, &bob, &cid}) {
            player->goHome();
            const std::string id = std::to_string(++account);
            for (const char* field : {" level 16", " money 6000"}) server.command("set " + id + field);
            player->game.say("set Profile:GameParamsScript.playerLevel 16");
            player->game.say("set Profile:GameParamsScript.playerMoney 6000");
        }
    }
    static void press(Player& player, std::initializer_list<const char*> buttons) {
        for (const char* button : buttons) player.game.click(button);
    }
    static void write(Player& player, const char* input, const std::string& text) {
        player.game.click(input);
        player.game.say("type " + text);
    }
    static void openClans(Player& player) { player.game.say("call Menu OpenPage clans_menu"); }
    static void found(Player& player, const std::string& clan, const std::string& tag) {
        openClans(player);
        press(player, {"ownTab", "found"});
        write(player, "dialog_myclan/window/clanName", clan);
        write(player, "clanTag", tag);
        press(player, {"createClan"});
        player.game.say("until clans_menu/window/window/own/members:object.active true 5");
    }
    void becomeFriends() {
        press(ann, {"friends", "add"});
        write(ann, "otherId", "2");
        press(ann, {"asks/row[2]/ask"});
        ann.game.awaitOther("get otherId:TextInput.value", "2");
        press(bob, {"friends", "add", "askingTab", "friend_item(copy)/yes"});
        for (Player* player : {&ann, &bob}) player->game.say("call dialog_friends CloseOk");
    }

    ServerProcess server;
    Player ann{server, "ann"}, bob{server, "bob"}, cid{server, "cid"};
};

}

TEST_F(PeopleLong, FriendsMeetWhereOneOfThemPlays) {
    becomeFriends();
    press(bob, {"homeTab"});
    bob.play();
    bob.arrive(1);
    press(ann, {"homeTab", "friends"});
    ann.game.say("until 000000:object.active true 20");
    press(cid, {"friends"});
    cid.game.say("wait 1");    // his friends would be there by then
    EXPECT_EQ(cid.game.ask("find 000000").substr(0, 5), "error") << "he is nobody's friend";
    ann.game.click("000000/button");
    for (Player* player : {&ann, &bob}) player->arrive(2);

    cid.game.say("console kick 2");
    bob.game.say("wait 1");    // he would be gone by then
    EXPECT_EQ(ann.battle("currentNumPlayers"), "2") << "he is no moderator";
    server.command("set 1 moderType 1");
    ann.game.say("console kick 2");
    bob.goHome();
    ann.game.say("until Battle:BattleControllerScript.currentNumPlayers 1 10");
}

TEST_F(PeopleLong, AClanIsFoundedJoinedAndLeft) {
    found(ann, "The Cubes", "CUBE");
    ann.game.say("until Profile:GameParamsScript.playerMoney 1000 5");

    openClans(bob);
    press(bob, {"clans/view/000001", "dialog_clan/window/row/join"});
    openClans(cid);
    press(cid, {"ownTab"});
    cid.game.say("wait 0.5");    // his clan would be there by then
    EXPECT_EQ(cid.game.say("get clans_menu/window/window/own/members:object.active"), "false");

    press(ann, {"homeTab"});
    openClans(ann);
    press(ann, {"members/row/asking", "people/view/000000[2]/accept"});
    ann.game.say("until people/view/000000[2]/accept:object.active false 5");
    press(bob, {"homeTab"});
    openClans(bob);
    press(bob, {"ownTab"});
    bob.game.say("until clans_menu/window/window/own/members:object.active true 5");
    press(ann, {"members/row/asking", "people/view/000001/group/refuse", "dialog_message/window/row/ok"});
    ann.game.say("until people/view/000001:object.active false 5");
    press(bob, {"homeTab"});
    openClans(bob);
    press(bob, {"ownTab"});
    bob.game.say("until clans_menu/window/window/own/members:object.active false 5");

    press(ann, {"leaveClan", "dialog_message/window/row/ok"});
    ann.game.say("until clans_menu/window/window/own/members:object.active false 5");
}

TEST_F(PeopleLong, AClanWarIsFoughtAndCounted) {
    found(ann, "The Cubes", "CUBE");
    found(bob, "Red Wolves", "WOLF");
    for (Player* player : {&ann, &bob}) {
        player->game.say("set Profile:GameParamsScript.clanwarNumPlayers 2");
        press(*player, {"war"});
    }
    for (Player* player : {&ann, &bob}) player->arrive(2);
    ann.game.say("until Battle:GTClanWar.started true 10");
    bob.outliveProtection();
    constexpr int rifle = 3;
    ASSERT_TRUE(ann.kill(bob, rifle));
    const bool isRed = ann.get("team") == "0";    // they pressed in the same moment
    bob.game.say(std::string("until Battle:BattleControllerScript.teamScore ") +
                 (isRed ? "[1, 0, 0, 0] 5" : "[0, 1, 0, 0] 5"));
    for (Player* player : {&ann, &bob}) player->endIn(2);
    for (Player* player : {&ann, &bob})
        player->game.say("until dialog_results:object.active true 20");    // before one leaves
    EXPECT_THAT(ann.readResults(), testing::HasSubstr(isRed ? "RED WINS" : "BLUE WINS"));
    bob.readResults();    // he has told the same
    openClans(bob);
    bob.game.say("until clans/view/000001/ratio:Label.text 1.00 5");
}

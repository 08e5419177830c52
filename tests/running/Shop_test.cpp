/*
 * Plays through the shop in a running game against a server process and checks that coins, goods
 * and the server's records stay in step. enter() prepares a guest with known coins and level, the
 * tests press their way through the menus, and until() waits for the profile to show the result of
 * a purchase. One test follows bought things into a battle and through a new login; the other
 * deals with refusals, a server that is killed and coins that are gone.
 */
#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

#include <cstdlib>

using namespace tess;

namespace {

struct Way {
    const char *name, *language;
    bool hasFingers;
    friend void PrintTo(const Way& way, std::ostream* stream) { *stream << way.name; }
};

// A guest with some coins, in one of two languages, with a mouse or with fingers only.
class ShopLong : public testing::TestWithParam<Way> {
protected:
    void enter(int level) {
        // The guest has to log in once before the server can change his account, and the second
        // login then loads the new values. It needs no click on "guest", as the settings folder is
        // the same for both runs.
        start();
        game->click("guest");
        goHome();
        EXPECT_EQ(game->quit(), 0);
        server.command("set 1 money 3000");
        server.command("set 1 level " + std::to_string(level));
        start();
        goHome();
    }
    void start() {
        // The game inherits the environment when it is started, so the language has to be set
        // first.
        setenv("LANG", GetParam().language, 1);
        std::vector<std::string> options{"--server", server.address(""), "--settings", (server.folder / "ann").string()};
        if (GetParam().hasFingers) options.insert(options.end(), {"--phone", "--size", "844x390"});
        // The new game starts before the old object is destroyed, so the old game must have quit,
        // or two would use one settings folder.
        game = std::make_unique<RunningGame>("Entry", options);
    }
    void goHome() { game->say("until home:object.active true 30"); }
    void press(std::initializer_list<const char*> paths) {
        for (const char* path : paths) game->click(path, GetParam().hasFingers ? "tap" : "click");
    }
    void openPage(const std::string& name) { game->say("call UI/Menu OpenPage " + name); }
    std::string profile(const std::string& field) { return game->say("get Profile:GameParamsScript." + field); }
    void until(const std::string& field, const std::string& value) {
        game->say("until Profile:GameParamsScript." + field + " " + value + " 10");
    }

    // Declared before the game, so it is destroyed after it, and a game still running doesn't lose
    // its server first.
    ServerProcess server;
    std::unique_ptr<RunningGame> game;
};

constexpr const char *rifle = "Arsenal_menu/weapons/view/assault_rifle", *buyWeapon = "Arsenal_menu/info/row/buy",
                     *payWeapon = "dialog_gun/window/row[2]/good", *grenade = "items_menu/things/view/frag_grenade/buy",
                     *pay = "dialog_buy_item/window/row[3]/buy", *unlock = "dialog_unlock/window/row/pay";

}

TEST_P(ShopLong, WhatIsBoughtPaintedAndEquippedIsThereInABattleAndAtTheNextLogin) {
    enter(4);
    openPage("Arsenal_menu");
    press({rifle, buyWeapon, payWeapon});
    // The rifle takes 600 of the 3000 coins; later the improvement takes 120 and the paint 150.
    until("playerMoney", "2400");
    EXPECT_EQ(game->say("get Arsenal_menu/quick/slot2:SlotItem.itemname"),
              game->say("get Arsenal_menu/info/title:Label.text"))
        << "it is carried at once";
    press({"clip/group/improve", "dialog_upgrade_weapon/window/row/upgrade"});
    until("playerMoney", "2280");
    press({"Arsenal_menu/info/row/skins", "wskins_menu/paints/view/rifle_camo", "wskins_menu/card/buy"});
    until("playerMoney", "2130");
    press({"wskins_menu/card/use", "Arsenal_menu/info/row/use", "Arsenal_menu/quick/slot2"});

    openPage("equip_menu");
    press({"places/item1", "equip_menu/card/more", grenade, "dialog_buy_item/window/row[2]/button[2]", pay});
    until("inventarItems[1]", "5");
    press({"items_menu/row[1]/rent", "items_menu/things/view/field_hospital/buy", "dialog_rent_item/window/week"});
    // The 110 coins gone since 2130 paid for the grenades and the week's rent together.
    until("playerMoney", "2020");

    for (const char* visit : {"the same run", "the next login"}) {
        SCOPED_TRACE(visit);
        EXPECT_EQ(profile("playerMoney"), "2020");
        EXPECT_EQ(profile("weaponsCurrentSkin[3]"), "0");
        game->say("set Profile:GameParamsScript.glory 100");
        game->say("call UI QuickPlayType 4 1 false");
        press({"redJoin"});
        const std::string avatar = "get Player(copy):PlayerScript.";
        game->say("until Player(copy):PlayerScript.currentWeapon 3 30");
        EXPECT_EQ(game->say(avatar + "clips[3]"), "32");
        EXPECT_EQ(game->say("get 4/count:Label.text"), "5");
        EXPECT_EQ(game->say("get 7:object.active"), "true") << "what was rented is carried at once";
        EXPECT_EQ(game->quit(), 0);
        // The second visit starts from a new login, so it sees what has been stored and not what
        // the first run still remembered.
        start();
        goHome();
    }
}

TEST_P(ShopLong, WhatIsRefusedCostsNothingAndWhatIsAskedTwiceIsPaidOnce) {
    enter(0);
    openPage("Arsenal_menu");
    press({"Arsenal_menu/groups/view/rifles", rifle, buyWeapon, unlock});    // before he has the level for it
    // Unlocking takes 2000 of the 3000 coins, and the rifle then 600 of the rest.
    until("playerMoney", "1000");
    press({buyWeapon, payWeapon});
    until("playerMoney", "400");
    press({"Arsenal_menu/weapons/view/submachine_gun", buyWeapon, unlock});
    game->say("until shop_menu:object.active true 5");    // for that his coins don't suffice

    openPage("items_menu");
    server.command("lose 1");
    press({grenade, pay});
    until("inventarItems[1]", "4");
    // One grenade takes 30 of the 400 coins; paid twice, it would leave 340. The sum also shows
    // that the unlocking he couldn't afford cost nothing.
    EXPECT_EQ(profile("playerMoney"), "370");

    press({grenade});
    // The dialog is opened while the server still runs, so that it is the payment which finds no
    // server.
    server.kill();
    press({pay});
    game->await("scene", "Empty", 120);    // it tells that the server is gone
    server.restart();
    EXPECT_EQ(game->quit(), 0);
    start();
    goHome();
    EXPECT_EQ(profile("playerMoney"), "370");
    EXPECT_EQ(profile("inventarItems[1]"), "4");

    // The game last showed 370, and 10 coins don't pay for a grenade of 30. The purchase has to
    // fail, and the game has to take over the server's figure.
    server.command("set 1 money 10");    // he has spent the others on another device
    openPage("items_menu");
    press({grenade, pay});
    until("playerMoney", "10");
    EXPECT_EQ(profile("inventarItems[1]"), "4");
}

INSTANTIATE_TEST_SUITE_P(Players, ShopLong,
                         testing::Values(Way{"EnglishWithAMouse", "en_US.UTF-8", false},
                                         Way{"RussianWithFingers", "ru_RU.UTF-8", true}),
                         [](const auto& way) { return way.param.name; });

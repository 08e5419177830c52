#include "tests/running/RunningGame.h"
#include "tests/services/ServerProcess.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

// The way of a player from the start of the program into a battle.
class Menu : public testing::Test {
protected:
    std::unique_ptr<RunningGame> start() {
        return std::make_unique<RunningGame>("Entry", std::vector<std::string>{"--server", server.address(""), "--settings",
                                                                               (server.folder / "player").string()});
    }
    static void waitForHome(RunningGame& game) {
        game.say("until rank:Label.text 1 - Newcomer 20");
        if (isShown(game, "dialog_name")) game.click("nameOk");
        game.say("until dialog_name:object.active false 10");
    }
    static bool isShown(RunningGame& game, const std::string& path) {
        return game.say("get " + path + ":object.active") == "true";
    }

    ServerProcess server;
};

}

TEST_F(Menu, TheFigureTurnsAndWeaponsGoWhereThePlayerPutsThem) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    const std::string before = game->say("get Stand[1]:object.rotation");
    game->say("drag home 200 0");
    game->awaitOther("get Stand[1]:object.rotation", before);

    EXPECT_EQ(game->quit(), 0);
    server.command("set 1 w3 1");

    game = start();
    waitForHome(*game);
    game->click("arsenalTab");
    auto slot = [&](const std::string& name) { return game->say("get " + name + ":SlotItem.itemname"); };
    const std::string quick = "Arsenal_menu/quick/", slot1 = quick + "slot1", slot2 = quick + "slot2",
                      slot3 = quick + "slot3";
    const std::string rifle = "Assault rifle", use = "info/row/use";
    EXPECT_EQ(slot(slot1), "Knife");    // his look lends it to him
    for (const std::string& path : {std::string("weapons/view/assault_rifle"), use, slot1}) game->click(path);
    EXPECT_EQ(slot(slot1), "Knife");    // that place takes only what cuts
    for (const std::string& path : {slot2, use, slot3}) game->click(path);
    EXPECT_EQ(slot(slot3), rifle);
    EXPECT_EQ(slot(slot2), "Pistol");    // a weapon is in one place; a free one holds a lent gun
    EXPECT_EQ(game->quit(), 0);          // at once: the choice still gets to the server

    game = start();
    waitForHome(*game);
    EXPECT_EQ(slot("home/quick/slot3"), rifle);
}

TEST_F(Menu, TheArsenalSellsWhatThePlayerCanPay) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    EXPECT_EQ(game->quit(), 0);
    server.command("set 1 level 5");
    server.command("set 1 money 850");

    game = start();
    const std::string clip = "clip/column/row/value:Label.text";
    for (const char* path : {"arsenalTab", "carbine", "info/row/buy", "dialog_gun/window/row[2]/good"}) game->click(path);
    game->say("until Arsenal_menu/info/state:Label.text Yours for good 10");
    for (const char* path : {"clip/group/improve", "dialog_upgrade_weapon/window/row/upgrade"}) game->click(path);
    game->say("until " + clip + " 16 10");
    for (const char* path : {"clip/group/improve", "dialog_upgrade_weapon/window/row/upgrade"}) game->click(path);
    game->say("until shop_menu:object.active true 10");    // he has 10 coins left
    EXPECT_EQ(game->quit(), 0);

    game = start();
    for (const char* path : {"arsenalTab", "carbine"}) game->click(path);
    EXPECT_EQ(game->say("get " + clip), "16");
    EXPECT_EQ(game->say("get money:Label.text"), "10");
}

TEST_F(Menu, TheConsoleLeadsToAMap) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    game->say("console map Yard");
    game->say("until Battle:BattleControllerScript.gameType survival 30");
}

TEST_F(Menu, VipPlayersMakeRoomsForTheBattleTheyChoose) {
    auto game = start();
    game->click("guest");
    game->click("playTab");
    game->ask("click create");
    EXPECT_FALSE(isShown(*game, "dialog_new_server"));
    EXPECT_EQ(game->quit(), 0);

    server.command("set 1 vipEnd 2000000000");
    game = start();
    game->click("playTab");
    for (const char* button : {"chooseRegion", "regionOk"}) game->click(button);    // connects anew
    game->say("until online:Label.text Players online: 1 10");
    game->click("create");
    game->click("newType");
    game->click("\"Team battle\"");
    game->click("private");
    game->click("newPassword");
    game->say("type secret");
    game->click("createRoom");
    game->say("until Battle:BattleControllerScript.gameType teams 30");
}

TEST_F(Menu, ANewcomerGetsThroughAllOfItIntoABattle) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    game->click("optionsTab");
    game->click("\"SIGN OUT\"");
    game->click("guest");
    waitForHome(*game);
    EXPECT_EQ(game->quit(), 0);

    server.command("set 1 name ");
    server.command("set 1 character -1");
    game = start();
    game->say("until rank:Label.text 1 - Newcomer 20");    // at once, he is known now
    game->click("recruit");
    game->click("characterOk");
    game->click("newName");
    game->say("type Ann");
    game->click("nameOk");
    game->say("until nickname:TextInput.value Ann 5");

    for (const char* tab : {"playTab", "optionsTab"}) game->click(tab);
    EXPECT_TRUE(isShown(*game, "options_menu"));
    for (int page = 0; page < 2; ++page) {
        game->say("press Escape");
        game->say("release Escape");
    }
    game->click("play");
    game->say("until Player(copy):object.active true 30");
    game->say("until Battle:HideController.round 1 5");    // the infection, among bots
    game->say("press Escape");
    game->say("release Escape");
    game->click("leaveBattle");
    game->click("leaveNow");
    waitForHome(*game);
}

TEST_F(Menu, TheSwitchFollowsTheFullScreen) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    game->click("optionsTab");
    game->say("press F12");
    game->say("release F12");
    game->say("until fullScreen:Toggle.value true 5");
    game->click("fullScreen");
    game->say("press F12");
    game->say("release F12");
    game->say("until fullScreen:Toggle.value true 5");
}

TEST_F(Menu, EscapeTakesBackOneStepAtATimeAlsoInABattle) {
    auto game = start();
    auto escape = [&] {
        game->say("press Escape");
        game->say("release Escape");
    };
    game->click("guest");
    waitForHome(*game);
    const std::string name = game->say("get nickname:TextInput.value");
    game->click("nickname");
    game->say("type Zoe");
    escape();
    EXPECT_FALSE(isShown(*game, "dialog_exit"));
    EXPECT_EQ(game->say("get nickname:TextInput.value"), name);
    const std::pair<const char*, const char*> dialogs[] = {{"quit", "dialog_exit"},
                                                           {"chooseRegion", "dialog_choose_server"}};
    game->click("playTab");
    for (const auto& [button, dialog] : dialogs) {
        game->click(button);
        EXPECT_TRUE(isShown(*game, dialog));
        escape();
        EXPECT_FALSE(isShown(*game, dialog));
    }
    escape();
    game->click("play");
    game->say("until Player(copy):object.active true 30");
    escape();
    game->click("options");
    game->say("set autoaim:Toggle.value false");
    escape();
    EXPECT_EQ(game->say("get Root:ObjectsHolderScript.autofire"), "false");    // leaving the page is what applies it
    game->click("leaveBattle");
    escape();
    EXPECT_TRUE(isShown(*game, "menu"));
    escape();
    EXPECT_EQ(game->say("get Root:ObjectsHolderScript.isMenu"), "false");
    escape();
    game->click("leaveBattle");
    game->click("leaveNow");
    waitForHome(*game);
}

TEST_F(Menu, AGiftThatIsTakenIsNotOfferedAgain) {
    auto game = start();
    game->click("guest");
    waitForHome(*game);
    EXPECT_EQ(game->quit(), 0);
    server.command("pass 86400");
    game = start();
    game->say("until dialog_daily:object.active true 20");
    game->say("set Profile:GameParamsScript.bonusDay 1");    // as after a pause, when the profile is loaded again
    game->click("takeGift");
    game->say("until dialog_OpenChest:object.active true 10");
    EXPECT_FALSE(isShown(*game, "dialog_daily"));
}

/*
 * Clicks through the menus of the real game against a server process and checks that what an
 * account gains and chooses outlasts a restart and counts in a battle. makeAccount creates the
 * account in a first start and adds goods while no game runs; start then opens the same account as
 * often as a test needs. Within a test, each step waits for its visible result, because the next
 * one builds on it.
 */
#include "tests/running/Fighter.h"

#include <gtest/gtest.h>

#include <memory>
#include <set>

using namespace tess;
using fight::Player;

namespace {

// Cards from the collection to a battle, and to the next start.
class CardsLong : public testing::Test {
protected:
    // Places count from 1, and the digit at the end of a card's name is its level. Waiting for the
    // character's page at the end lets the next call follow at once.
    static void wear(RunningGame& game, int place, const std::string& card) {
        game.click("card" + std::to_string(place));
        game.click("Select_cards_menu/cards/view/" + card);
        game.click("select");
        game.say("until char_menu:object.active true 10");
    }

    // The first start makes the account; whatever it has besides comes before the next one.
    void makeAccount(std::initializer_list<const char*> goods) {
        Player ann(server, "ann");
        ann.goHome();
        // The game has to be gone before goods are added, so that the next start loads them. The
        // first account on a fresh server is number 1.
        EXPECT_EQ(ann.game.quit(), 0);
        for (const char* good : goods) server.command(std::string("set 1 ") + good);
    }
    std::unique_ptr<RunningGame> start() {
        return std::make_unique<RunningGame>("Entry", std::vector<std::string>{"--server", server.address(""), "--settings",
                                                                               (server.folder / "ann").string()});
    }
    static void openAll(RunningGame& game, const std::string& dialog, const std::string& next) {
        // Without this wait, a dialog that is not open yet would answer "false" below and pass for
        // an emptied one.
        game.say("until " + dialog + ":object.active true 10");
        // The number of steps is left open: every turn goes on by one and looks whether the dialog
        // has closed. A failure here ends only this helper; the test itself continues.
        ASSERT_TRUE(soon([&] {
            game.say("call " + dialog + ' ' + next);
            return game.say("get " + dialog + ":object.active") == "false";
        }));
    }

    ServerProcess server;
};

}

TEST_F(CardsLong, WhatACharacterWearsCountsInHisBattlesAndStaysOn) {
    // The number after m is the card's number times five plus its level less one. With the numbers
    // in CardBattle_test.cpp, skin is 4, so level 5 gives 4 * 5 + 4 = 24; arm gives 49 and springs
    // 54.
    makeAccount({"l0 9", "m24 1", "m49 1", "m54 1"});
    auto game = start();
    game->click("charactersTab");
    wear(*game, 1, "thick_skin5");
    wear(*game, 2, "strong_arm5");
    wear(*game, 3, "springs5");
    EXPECT_EQ(game->quit(), 0);

    game = start();
    game->click("charactersTab");
    // The menu promises 50 more from the thick skin; the battle below must contain them in its
    // maxHealth.
    EXPECT_EQ(game->say("get char_menu/facts/view/card/health/change:Label.text"), "[58C96B]+50[-]");
    game->say("set Profile:GameParamsScript.glory 100");
    game->say("call UI QuickPlayType 2 1 false");
    game->say("until Player(copy):PlayerScript.initialized true 30");
    EXPECT_EQ(game->say("get Player(copy):PlayerScript.maxHealth"), "250");
}

TEST_F(CardsLong, WhatIsOpenedMadeAndChosenIsThereInTheBattleAndAfterTheNextStart) {
    // The amounts fit the steps below: money for the merge, glory enough for the rewards at 5, 10
    // and 15, six thick_skin1 (m20) to merge and sell, and exactly three soft_landing1 (m35) to
    // craft with.
    makeAccount({"money 1100", "glory 15", "m20 6", "m35 3", "i2 3", "c5 1", "i13 1", "i14 1", "i15 1", "i16 1", "i17 1",
                 "i18 1", "i19 1", "i20 1", "i21 1", "i22 1", "i23 1", "i24 1", "i25 1"});
    auto game = start();
    // Holds game by reference, so it always clicks in the game that runs at the moment.
    auto click = [&](std::initializer_list<const char*> paths) {
        for (const char* path : paths) game->click(path);
    };
    click({"cardsTab", "cards_menu/cards/view/thick_skin1", "merge", "merge", "dialog_merge/window/row/button"});
    // Merging costs 500 of the 1100, and the sale below brings 100 back. Waiting for the exact sum
    // checks the price and also keeps the next click from coming too early.
    game->say("until money:Label.text 600 10");
    click({"cards_menu/panel/row/sell", "Sell_menu/cards/view/thick_skin1", "Sell_menu/panel/sell"});
    game->say("until money:Label.text 700 10");
    click({"cardsTab", "cards_menu/panel/row/craft"});
    for (int i = 0; i < 3; ++i) game->click("Craft_menu/cards/view/soft_landing1");
    game->click("Craft_menu/panel/craft");
    game->say("until Craft_menu/panel/result:object.active true 10");

    game->click("shopTab");
    std::set<std::string> places;    // of what comes out first
    for (const char* chest : {"common_chest", "rare_chest", "legendary_chest"}) {
        game->say("call " + std::string(chest) + " OpenChest");
        game->say("until ChestRoom/place:object.active true 10");
        // Exactly one item is brought out before its place is measured, so that the three chests
        // can be compared; openAll takes the rest.
        game->say("call dialog_OpenChest OnNextItem");
        places.insert(game->restOf("dialog_OpenChest/middle/shown"));
        openAll(*game, "dialog_OpenChest", "OnNextItem");
    }
    EXPECT_EQ(places.size(), 1u) << "however fast the chest before it was emptied";
    for (const char* deck : {"common_deck", "rare_deck", "legendary_deck"}) {
        game->say("call " + std::string(deck) + " OpenChest");
        openAll(*game, "dialog_show_new_cards", "OnNext");
    }
    for (std::string box : {"free_case", "item_case", "dress_case", "weapon_case", "paint_case"}) {
        game->say("call Menu OpenDialog dialog_allcases");
        // The joined string lives until the whole call has ended, so its pointer stays valid
        // during the clicks.
        click({(box + "/open").c_str(), "dialog_case/window/row/open"});
        game->say("until dialog_casegift:object.active true 30");
        // The three dialogs opened on the way are closed from the last to the first, so the next
        // box starts from a clear menu.
        for (const std::string dialog : {"casegift", "case", "allcases"})
            game->say("set dialog_" + dialog + ":object.active false");
    }
    click({"homeTab", "gloryCard"});
    for (const char* reward : {"reward5", "reward10", "reward15"}) {
        game->click(reward + std::string("/row/take"));
        openAll(*game, "dialog_OpenChest", "OnNextItem");
    }

    click({"homeTab", "training", "dialog_upgrade_params/window/column/health", "buyStep"});
    game->say("until Profile:GameParamsScript.playerHealth 1 10");
    game->click("dialog_upgrade_params/window/row/button");
    game->say("call Menu OpenPage equip_menu");
    click({"places/item3", "things/view/flash_grenade"});
    click({"charactersTab", "available/chemist"});
    wear(*game, 1, "thick_skin2");
    click({"nextLook", "char_menu/column/apply"});
    game->say("until home:object.active true 10");

    // Gives one line per field, so a difference shows what was lost. It opens the cards page
    // first, because the count at the end is read from there. After the restart the same lambda
    // asks the new game.
    auto profile = [&] {
        game->click("cardsTab");
        std::string all;
        for (const char* field : {"playerMoney", "inventarItems", "playerCharacters", "playerCharacter", "appearance",
                                  "playerIsClothes", "weaponsSkin", "lastGloryOpen", "playerHealth"})
            all += game->say("get Profile:GameParamsScript." + std::string(field)) + '\n';
        return all + game->say("get cards_menu/head/count:Label.text");
    };
    const std::string before = profile();
    EXPECT_EQ(game->quit(), 0);
    game = start();
    EXPECT_EQ(profile(), before);
    // Equal profiles would also result if no choice had ever been taken over, so the chosen
    // character and look are checked by value.
    EXPECT_EQ(game->say("get Profile:GameParamsScript.playerCharacter"), "1");
    EXPECT_EQ(game->say("get Profile:GameParamsScript.appearance[1]"), "1");

    game->say("set Profile:GameParamsScript.glory 100");
    game->say("call UI QuickPlayType 2 1 false");
    game->say("until Player(copy):PlayerScript.initialized true 30");
    EXPECT_EQ(game->say("get Player(copy):PlayerScript.maxHealth"), "123") << "a chemist with a card and a step of training";
}

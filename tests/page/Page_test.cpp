#include "tests/page/Browser.h"
#include "tests/running/Fighter.h"

#include <gmock/gmock.h>

using namespace tess;
using fight::Player;
using testing::HasSubstr, testing::Not;

namespace {

// Browsers whose pages come from a server that plays the networks, too.
class PageTest : public testing::Test {
protected:
    std::unique_ptr<PageGame> open(const std::string& page) { return std::make_unique<PageGame>(browser, server.address("/page/" + page)); }

    // In Yard, everybody for himself.
    static void meet(Player& first, Player& second) {
        first.play();
        first.game.say("until Player(copy):PlayerScript.initialized true 60");
        second.play();
        for (Player* player : {&first, &second}) player->arrive(2);
        for (Player* player : {&first, &second}) player->game.say("wait 3.2");    // until he can be hurt
    }

    ServerProcess server{{"--trial-shop", "--trial-networks"}};
    Browser browser;
};

class NetworkPageTest : public PageTest, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(All, NetworkPageTest, testing::Values("vk", "ok", "mm", "fb"));

}

TEST_F(PageTest, AGuestFightsWithWhoHasTheGame) {
    Player page(open("")), native(server, "native");
    meet(page, native);
    EXPECT_TRUE(page.kill(native, 8));
    native.rise();
    EXPECT_TRUE(native.kill(page, 8));
}

TEST_F(PageTest, AHiddenPageStaysInItsRoom) {
    auto opened = open("");
    PageGame& page = *opened;
    Player ann(std::move(opened));
    ann.play();
    ann.arrive(1);
    page.run("Object.defineProperty(document, 'hidden', { value: true }); requestAnimationFrame = () => 0");
    ann.game.say("wait 10");
    EXPECT_EQ(ann.battle("isReconnecting"), "false");
    EXPECT_EQ(ann.battle("gameProcess"), "1");
}

TEST_F(PageTest, BotsFindTheirWays) {
    Player ann(open(""));
    ann.game.say("until home:object.active true 60");
    ann.game.say("set Profile:GameParamsScript.glory 100");
    ann.game.say("call UI QuickPlayType 4 1 false");
    ann.game.click("redJoin");
    ann.game.say("until Player(copy)[3]:PlayerScript.initialized true 60");
    ann.arrive(3);
    auto places = [&] {
        std::string places;
        for (int i = 1; i <= 3; ++i) {
            const std::string avatar = "Player(copy)[" + std::to_string(i) + "]";
            if (avatar != ann.own) places += ann.game.say("get " + avatar + ":object.position") + "\n";
        }
        return places;
    };
    const std::string before = places();
    ann.game.say("wait 8");
    EXPECT_NE(places(), before);
}

TEST_F(PageTest, FromOutsideOnlyItsCallbacksCanBeCalled) {
    auto page = open("");
    page->say("until home:object.active true 60");
    for (const char* call : {"tellGame('Logout')", "tellGame('PageVars', '{}')", "tellGame('PageVars', '{\"sn\": \"vk\"')", "tellGame('OnMissionDone', 'all')"}) page->run(call);
    page->say("wait 1");
    EXPECT_EQ(page->say("scene"), "MainMenu");
    EXPECT_THAT(page->say("get Server:ServerScript.phpServer"), HasSubstr("127.0.0.1"));
}

TEST_P(NetworkPageTest, SignsInPaysPostsAndFights) {
    const std::string name = GetParam();
    Player friendOfHis(open("network.html?sn=" + name + "&user=7"));
    friendOfHis.game.say("until home:object.active true 60");

    auto opened = open("network.html?sn=" + name + "&user=5");
    PageGame& page = *opened;
    Player ann(std::move(opened));
    page.say("until home:object.active true 60");
    EXPECT_EQ(page.say("get Platform:PlatformWeb.playerUID"), name + "@5");

    // His friends on the network are there.
    for (const char* button : {"friends", "add", "mineTab"}) page.click(button);
    page.say("until friend_item(copy):object.active true 20");
    page.click("dialog_friends/column/row[2]/button");

    // The game server has what he pays for, before the game asks.
    const std::string coins = page.say("get Profile:GameParamsScript.playerMoney");
    page.click("moreCoins");
    page.click("coins1/buy");
    page.runUntil("document.querySelector('dialog').open");
    page.run("document.querySelector('dialog button').click()");
    page.say("wait 2");
    EXPECT_GT(std::stoi(page.say("get Profile:GameParamsScript.playerMoney")), std::stoi(coins));
    page.say("press Escape");
    page.say("release Escape");

    // F11 shows his screen to his friends.
    page.say("press F11");
    page.say("release F11");
    page.runUntil("fetch('/networks/" + name + "/wall?user=5').then(answer => answer.json()).then(posts => window.shown = posts.some(post => /^\\d+$/.test(post.picture))), window.shown");

    Player native(server, "native");
    meet(ann, native);
    EXPECT_TRUE(ann.kill(native, 8));
}

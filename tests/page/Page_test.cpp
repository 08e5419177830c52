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
    std::unique_ptr<PageGame> open(const std::string& page) {
        return std::make_unique<PageGame>(browser, server.address("/page/" + page));
    }

    // In Yard, everybody for himself.
    static void meet(Player& first, Player& second) {
        first.play();
        first.game.say("until Player(copy):PlayerScript.initialized true 60");
        second.play();
        for (Player* player : {&first, &second}) player->arrive(2);
        for (Player* player : {&first, &second}) player->outliveProtection();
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

TEST_F(PageTest, APhoneHasItsOwnLayoutPixelsAndKeyboard) {
    PageGame phone(browser, server.address("/page/"), PageGame::Device::phone);
    phone.say("until home:object.active true 60");
    EXPECT_EQ(phone.run("Module.canvas.width").as<int>(), 3 * 844);
    phone.click("nickname");
    phone.runUntil("document.activeElement.id === 'typing'");
    phone.typeOnScreen("Wanderer ");    // the first press has marked the old name, so this one replaces it
    phone.say("until Profile:GameParamsScript.playerName Wanderer 20");
}

TEST_F(PageTest, AScaledDisplayGetsASharpPictureAndTheSameMouse) {
    auto opened = open("");
    PageGame& page = *opened;
    page.say("until home:object.active true 60");
    page.click("nameOk");
    page.scaleDisplay(1.5);
    page.runUntil("Module.canvas.width === 960 && Module.canvas.height === 600");
    // The interface is two units high, around the middle of the page.
    Vector2 tab;
    std::istringstream(page.say("get optionsTab:object.position")) >> tab.x >> tab.y;
    const auto opensOptions = [&] {    // the first presses may still meet the dialog that closes
        page.pressMouse(Vector2(320, 200) + Vector2(tab.x, -tab.y) * 200.f);
        return page.say("get options_menu:object.active") == "true";
    };
    ASSERT_TRUE(soon(opensOptions));
    page.click("homeTab");

    Player ann(std::move(opened));
    ann.play();
    ann.arrive(1);
    page.pressMouse({320, 200});
    page.runUntil("document.pointerLockElement");
    auto turnOf = [&](double scale) {
        page.scaleDisplay(scale);
        page.runUntil("Module.canvas.width === " + std::to_string(int(640 * scale)));
        page.moveMouse({320, 200});
        page.say("wait 0.5");
        const float before = std::stof(ann.get("rotationX"));
        page.moveMouse({360, 200});
        page.say("wait 0.5");
        return std::stof(ann.get("rotationX")) - before;
    };
    const float usual = turnOf(1);
    EXPECT_GT(usual, 1);
    EXPECT_NEAR(turnOf(2), usual, 0.05f * usual);
}

TEST_F(PageTest, AHiddenPageStaysInItsRoom) {
    auto opened = open("");
    PageGame& page = *opened;
    Player ann(std::move(opened));
    ann.play();
    ann.arrive(1);
    page.run("Object.defineProperty(document, 'hidden', { value: true }); requestAnimationFrame = () => 0");
    ann.game.say("wait 10");    // longer than the relay waits for silent players
    EXPECT_EQ(ann.battle("isReconnecting"), "false");
    EXPECT_EQ(ann.battle("gameProcess"), "1");
}

TEST_F(PageTest, APageThatIsBusyForLongStaysInItsRoom) {
    auto opened = open("");
    PageGame& page = *opened;
    Player ann(std::move(opened));
    ann.play();
    ann.arrive(1);
    page.run("for (const end = Date.now() + 9000; Date.now() < end;);");
    ann.game.say("wait 2");    // it would have noticed by then
    EXPECT_EQ(ann.battle("isReconnecting"), "false");
}

TEST_F(PageTest, BotsFindTheirWays) {
    if (!std::filesystem::exists(TESSORA_BINARIES "/../toolchain/libs/lib/libDetour.a"))
        GTEST_SKIP() << "the page was built without ways";
    Player ann(open(""));
    ann.play();
    ann.arrive(1);
    ann.game.say("call Battle SpawnBot 1");
    const std::string bot = "Player(copy)[2]";
    ann.game.say("until " + bot + ":PlayerScript.initialized true 30");
    const Vector3 before = ann.place(bot);
    ASSERT_TRUE(soon([&] { return glm::distance(ann.place(bot), before) > 5; }, 20));
}

TEST_F(PageTest, FromOutsideOnlyItsCallbacksCanBeCalled) {
    auto page = open("");
    page->say("until home:object.active true 60");
    for (const char* call : {"tellGame('Logout')", "tellGame('PageVars', '{}')", "tellGame('PageVars', '{\"sn\": \"vk\"')",
                             "tellGame('OnMissionDone', 'all')"})
        page->run(call);
    page->say("wait 1");    // it would have left the menu by then
    EXPECT_EQ(page->say("scene"), "MainMenu");
    EXPECT_THAT(page->say("get Server:ServerScript.phpServer"), HasSubstr("127.0.0.1"));
}

TEST_P(NetworkPageTest, SignsInPaysPostsAndFights) {
    const std::string name = GetParam();
    auto firstOpened = open("network.html?sn=" + name + "&user=7");
    PageGame& first = *firstOpened;
    Player friendOfHis(std::move(firstOpened));
    first.say("until home:object.active true 60");
    first.runUntil("localStorage.getItem('tessora settings').includes('lastPlayer')");    // pages write it every few seconds

    auto opened = open("network.html?sn=" + name + "&user=5");
    PageGame& page = *opened;
    Player ann(std::move(opened));
    page.say("until home:object.active true 60");
    page.click("characterOk");    // he is new in a browser that another player has used
    EXPECT_EQ(page.say("get Platform:PlatformWeb.playerUID"), name == "vk" ? "5" : name + "@5");
    EXPECT_EQ(page.say("get Platform:PlatformWeb.locale"), "ru_RU");

    // His friends on the network are there.
    page.say("set dialog_friends:object.active true");
    page.say("until friend_item(copy):object.active true 20");
    page.say("call dialog_friends CloseOk");

    // The game server has booked what he pays for, before the game hears of it.
    auto pay = [&](const std::string& button) {
        page.click(button);
        page.runUntil("document.querySelector('dialog').open");
        page.run("document.querySelector('dialog button').click()");
    };
    page.click("moreCoins");
    pay("coins1/buy");
    page.say("until Profile:GameParamsScript.playerMoney 1100 20");    // the first package brings twice its coins
    page.say("call dialog_bank CloseOk");
    page.click("shopTab");
    if (name == "vk") {
        pay("pack8/column/buy");
        page.say("until Profile:GameParamsScript.playerCharacters[1] 1 20");
        page.say("until dialog_casegift:object.active true 20");    // shows what he has bought
        page.click("dialog_casegift/window/row/button");
    } else {
        EXPECT_THAT(page.ask("find pack8"), HasSubstr("error"));
    }
    page.click("homeTab");

    // F11 shows his screen to his friends.
    page.say("draw true");
    page.say("press F11");
    page.say("release F11");
    page.runUntil("fetch('/networks/" + name +
                  "/wall?user=5').then(answer => answer.json()).then(posts => window.shown = posts.some(post => "
                  "/^\\d+$/.test(post.picture))), window.shown");

    page.say("draw false");

    Player native(server, "native");
    meet(ann, native);
    EXPECT_TRUE(ann.kill(native, 8));
}

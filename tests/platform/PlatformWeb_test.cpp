/*
 * Plays the web page's part for the web platform: messages go in through hear, and what the
 * platform asks of the page is noted as text by a page that does nothing else. Signing in takes
 * two steps on a network, first PageVars with the network and the player's id, then OnUserInfo,
 * and the game is told only after the second. Friends come over real HTTP from a local server, so
 * those tests must run frames until the answer is in. Some tests go through several networks in a
 * loop on the same platform object, so state from one case is still there in the next.
 */
#include "game/platform/PlatformWeb.h"

#include "engine/app/Page.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/WallClock.h"
#include "game/core/Tess.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "tests/net/LocalServer.h"
#include "tests/scene/SceneTest.h"

using namespace tess;

namespace {

// Notes what the game asks of the page: "GetUserInfo [\"5\"]".
class TestPage : public Page {
public:
    void call(const std::string& function, const Json& arguments) override {
        calls.push_back(function + " " + arguments.write());
    }
    std::vector<std::string> calls;
    // Gives an empty text before the first call, as back() must not be used on an empty vector.
    std::string last() const { return calls.empty() ? "" : calls.back(); }
};

class PageTarget : public Component {
    COMPONENT(PageTarget, Component)

public:
    int signIns = 0, payments = 0;
    std::string friends;

private:
    void signedIn() { ++signIns; }
    void paid() { ++payments; }
    void gotFriends(const List<Asset<FriendRecord>>& list) {
        for (const auto& one : list) friends += one->uid + " " + one->name + "; ";
    }
};
void PageTarget::describe(Describe<PageTarget>& target) {
    target.method("signedIn", &PageTarget::signedIn)
        .method("paid", &PageTarget::paid)
        .method("gotFriends", &PageTarget::gotFriends);
}

class PlatformWebTest : public SceneTest {
protected:
    PlatformWebTest() {
        setLogEcho(LogEcho::nothing);
        settings().eraseAll();
        // The page has to be current before Init, which at once asks it for its settings. The
        // server and profile objects also come first, since Tess::GPS is used two lines further
        // on.
        Page::setCurrent(page);
        object("Server").add<ServerScript>();
        object("Profile").add<GameParamsScript>();
        object("Inventory").add<InventoryScript>().setEnabled(false);
        Tess::GPS->exchangeSpec[2] = {2, 300, 50, 350};
        platform.Init(target.owner(), "signedIn");
    }
    ~PlatformWebTest() override {
        // The fixture's page is destroyed right after this body, so another one that outlives the
        // tests takes its place as the current page.
        static Page none;
        Page::setCurrent(none);
        settings().eraseAll();
    }

    // As player 5 of a network, whose web service has this address.
    void signIn(const std::string& network, const std::string& service = "") {
        // The same id is given under four names, so that one message serves every network the
        // tests use.
        platform.hear("PageVars",
                      R"({"viewer_id": "5", "logged_user_id": "5", "vid": "5", "uid": "5", "auth_key": "proof=1", "sn": ")" +
                          network + R"(", "api_server": ")" + service + R"("})");
        platform.hear("OnUserInfo", "{}");
    }
    // Gives up after 500 rounds without a word, so an answer that never comes shows as a failed
    // expectation in the caller and not as a hang.
    void framesUntil(const std::function<bool()>& done) {
        for (int i = 0; i < 500 && !done(); ++i) {
            http().poll(0.01f);
            frame();
        }
    }

    TestPage page;
    PageTarget& target = object("Loader").add<PageTarget>();
    PlatformWeb& platform = object("Platform").add<PlatformWeb>();
};

}

TEST_F(PlatformWebTest, ThePageSaysWhereAndWhoThePlayerIs) {
    EXPECT_EQ(page.last(), "SendSettingsToPlayer []");
    platform.hear("PageVars", R"({"sn": "vk", "server": "S", "viewer_id": "5", "auth_key": "a=b"})");
    EXPECT_EQ(Tess::SS->phpServer + " " + Tess::SS->mainPhpScript, "S mainScript.php");
    EXPECT_EQ(page.last(), R"(GetUserInfo ["5"])");
    // Knowing the id isn't enough: the platform has asked the page about the player and holds back
    // the sign-in until OnUserInfo.
    EXPECT_EQ(target.signIns, 0);
    platform.hear("OnUserInfo", R"({"sex": 2, "bdate": "17.5.1990"})");
    EXPECT_EQ(target.signIns, 1);
    EXPECT_EQ(platform.playerUID + " " + platform.secret, "5 a=b");
    // Only the years are subtracted, so the age is the same before and after the birthday on 17
    // May.
    EXPECT_EQ(platform.age, DateTime::localNow().year() - 1990);
}

TEST_F(PlatformWebTest, WhatCantBeReadChangesNothing) {
    // In turn: nothing, a cut-off object, a list, no network, a network in the wrong case, a
    // number for its name, and a server that isn't text. The last has a good "sn", yet sn must
    // stay none, so settings are taken whole or not at all.
    for (const char* settings : {"", "{", "[]", R"({"server": "X"})", R"({"sn": "VK", "server": "X"})",
                                 R"({"sn": 42, "server": "X"})", R"({"sn": "vk", "server": ["X"]})"})
        platform.hear("PageVars", settings);
    platform.hear("Logout", "");
    platform.hear("OnMissionDone", "many");
    EXPECT_EQ(Tess::SS->phpServer, "");
    EXPECT_EQ(platform.sn, snType::none);
    EXPECT_EQ(target.signIns, 0);
    // This page is understood and its server is taken, but it doesn't sign anyone in by itself.
    platform.hear("PageVars", R"({"sn": "desktopStore", "server": "S"})");
    EXPECT_EQ(Tess::SS->phpServer, "S");
    EXPECT_EQ(target.signIns, 0);
}

TEST_F(PlatformWebTest, APageWithoutANetworkHasAGuest) {
    platform.hear("PageVars", R"({"sn": "mobile", "server": "S"})");
    const std::string guest = platform.playerUID;
    EXPECT_TRUE(guest.starts_with("mob@"));
    // The same page again brings back the same guest, and reports a sign-in each time without
    // waiting for OnUserInfo.
    platform.hear("PageVars", R"({"sn": "mobile", "server": "S"})");
    EXPECT_EQ(platform.playerUID, guest);
    EXPECT_EQ(target.signIns, 2);
    EXPECT_FALSE(platform.canPostOnWall() || platform.canInviteFriends() || platform.sellsPacks());
    EXPECT_TRUE(platform.isQuestDone());
}

TEST_F(PlatformWebTest, EachNetworkTakesItsMoneyAndItsPosts) {
    struct Case {
        const char *network, *price, *payment, *post;
    };
    // Prices come from exchangeSpec[2], {2, 300, 50, 350}. The first three networks show and
    // charge its first number, 2. For "fb" the price is that 2 times the exchange rate of 30.25
    // sent below, which is 60.5, while its payment box gets the last number, 350.
    const Case cases[] = {{"vk", "2", R"(VK.callMethod ["showOrderBox",{"type":"votes","votes":2}])",
                           R"(TessPostOnWall ["Миссия пройдена",""])"},
                          {"ok", "2", "showPaymentBox [2]", R"(TessPostOnWall ["Миссия пройдена!","img/50x50.jpg"])"},
                          {"mm", "2", "showPaymentBox [2]", R"(TessPostOnWall ["Миссия пройдена!","img/50x50.jpg"])"},
                          {"fb", "60.5", "showPaymentBox [350.0]", R"(TessPostStory ["complete","mission","mission3"])"}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.network);
        signIn(one.network);
        platform.hear("OnUserInfo",
                      R"({"currency": {"user_currency": "RUB", "usd_exchange_inverse": "30.25"}, "gender": "female"})");
        // Ids from VK stay bare, and the others are prefixed with their network, as in "ok@5", so
        // equal numbers from two networks don't clash. The names are turned into std::string
        // because == on two char pointers would compare addresses.
        EXPECT_EQ(platform.playerUID, (one.network == std::string("vk") ? "" : one.network + std::string("@")) + "5");
        EXPECT_EQ(platform.MoneyValueStr(2), one.price);
        platform.ShowPayment(2, target.owner(), "paid");
        EXPECT_EQ(page.last(), one.payment);
        platform.PostMissionOnWall(3);
        EXPECT_EQ(page.last(), one.post);
        EXPECT_EQ(platform.sellsPacks(), one.network == std::string("vk"));
        target.payments = 0;
        // On "fb" this message doesn't count as a payment and only OnOrderSuccess does, so its
        // total ends at 1. Elsewhere both count, which also shows that the buyer is still
        // remembered after the first answer.
        platform.hear("OnOrderSuccess2", "7");
        EXPECT_EQ(target.payments, one.network == std::string("fb") ? 0 : 1);
        platform.hear("OnOrderSuccess", "");
        EXPECT_EQ(target.payments, one.network == std::string("fb") ? 1 : 2);
    }
}

TEST_F(PlatformWebTest, APaymentCountsAtOnceAndAStarterPackIsSoldOnce) {
    signIn("vk");
    platform.ShowPayment(2, target.owner(), "paid");
    // The message doesn't say what was bought, so it is credited to the latest request.
    platform.hear("OnOrderSuccess", "");
    EXPECT_EQ(Tess::GPS->playerVoices, 1);
    for (int type : {PackInfo::ofItsFirst, PackInfo::starter}) {
        PackInfo pack;
        pack.id = type;
        pack.type = type;
        platform.BuyPack(pack);
        platform.hear("OnOrderSuccess", "");
        // Only the starter pack leaves a mark in the settings; the bool compares as 1 or 0.
        // Together with the coins above, the two packs bring playerVoices to 3.
        EXPECT_EQ(settings().getInt("bought Pack" + std::to_string(type)), type == PackInfo::starter);
    }
    EXPECT_EQ(Tess::GPS->playerVoices, 3);
}

// Worked out by hand, with md5sum.
TEST(Signatures, AreThoseOfTheNetworks) {
    // Parameters are passed out of order on purpose: the address must list them sorted by name,
    // with commas escaped as %2C and sig at the end. The last two arguments don't appear in the
    // address.
    EXPECT_EQ(signedAddress("https://api.ok.test/fb.do",
                            {{"uids", "6,7"},
                             {"session_key", "a7c"},
                             {"method", "users.getInfo"},
                             {"format", "JSON"},
                             {"fields", "uid,name,pic_2"},
                             {"application_key", "CBAFJIICABABABABA"}},
                            "", "7f1c8e2a3b4d5e6f708192a3b4c5d6e7"),
              "https://api.ok.test/"
              "fb.do?application_key=CBAFJIICABABABABA&fields=uid%2Cname%2Cpic_2&format=JSON&method=users.getInfo&"
              "session_key=a7c&uids=6%2C7&sig=f510adebe6c597f4d953e9bbedc03667");
    EXPECT_EQ(signedAddress("https://mm.test/platform/api",
                            {{"method", "photos.upload"},
                             {"app_id", "423004"},
                             {"session_key", "be6ef89965d58e56dec21acb9b62bdaa"},
                             {"format", "JSON"},
                             {"aid", "1"}},
                            "1324730981306483817", "5cd8fa3fd4b1d7ea9ba1ee0a1d4b3d1d"),
              "https://mm.test/platform/api?aid=1&app_id=423004&format=JSON&method=photos.upload&"
              "session_key=be6ef89965d58e56dec21acb9b62bdaa&sig=5bd1dd8c69c4a20a62947ad6f3893ddc");
}

TEST_F(PlatformWebTest, FriendsWhoPlayComeFromTheNetwork) {
    struct Case {
        const char *network, *players, *people;
    };
    // VK names three players but describes only 6 and 7, so 8 is left out of the friends. The "fb"
    // list holds everything in one answer, and there entry 5, the player himself, is dropped for
    // lack of "installed".
    const Case cases[] = {
        {"vk", R"({"response": [6, 7, 8]})",
         R"({"response": [{"uid": 6, "first_name": "Ann", "last_name": "Lee", "photo": ""}, {"uid": 7, "first_name": "Bob", "last_name": "Ray", "photo": ""}]})"},
        {"ok", "<list><0><uid>6</uid></0><1><uid>7</uid></1></list>",
         R"([{"uid": "6", "name": "Ann Lee", "pic_2": ""}, {"uid": "7", "name": "Bob Ray", "pic_2": ""}])"},
        {"mm", "[6, 7]",
         R"([{"uid": "6", "nick": "Ann Lee", "pic_40": ""}, {"uid": "7", "nick": "Bob Ray", "pic_40": ""}])"},
        {"fb",
         R"({"data": [{"id": "5"}, {"id": "6", "name": "Ann Lee", "installed": true}, {"id": "7", "name": "Bob Ray", "installed": true}]})",
         ""}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.network);
        // One server plays both requests: a first line with getProfiles or getInfo gets the
        // people, any other gets the list of players.
        LocalServer service([&](const std::string& request) {
            const std::string line = request.substr(0, request.find('\n'));
            return httpAnswer(200, line.find("getProfiles") != line.npos || line.find("getInfo") != line.npos ? one.people
                                                                                                              : one.players);
        });
        signIn(one.network, service.address());
        // The target is shared by all cases, and friends left from the last one would end the wait
        // at once.
        target.friends.clear();
        platform.FillFriendsRating(target.object(), "gotFriends");
        framesUntil([&] { return !target.friends.empty(); });
        const std::string prefix = one.network == std::string("vk") ? "" : one.network + std::string("@");
        EXPECT_EQ(target.friends, prefix + "6 Ann Lee; " + prefix + "7 Bob Ray; ");
    }
    EXPECT_TRUE(platform.isMissionDone(2));    // VK knew three
}

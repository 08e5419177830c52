#include "engine/assets/Bundle.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/net/Patience.h"
#include "game/battle/BattleControllerScript.h"
#include "game/battle/Intermission.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/platform/IPlatform.h"
#include "game/player/PlayerScript.h"
#include "game/progress/OfferBox.h"
#include "game/progress/TaskBox.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"
#include "game/server/ServerTime.h"
#include "game/server/gloryTrack.h"
#include "game/server/login.h"
#include "game/server/playerRecord.h"
#include "game/server/wardrobe.h"
#include "game/tasks/taskRequests.h"
#include "tests/net/LocalServer.h"
#include "tests/net/WithRealtime.h"
#include "tests/scene/SceneTest.h"
#include "tests/services/ServerProcess.h"

#include <gmock/gmock.h>

#include <chrono>
#include <set>
#include <thread>

using namespace tess;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

void buyItem(int item, int count) { Tess::SS->BuyItem(item, count, OfferBox::price({InventarType::items, item})); }
void buyWeapon(int weapon, int tariff) {
    Tess::SS->BuyWeapon(weapon, tariff, OfferBox::price({InventarType::weapons, weapon}));
}

class TestPlatform : public IPlatform {
    COMPONENT(TestPlatform, IPlatform)

public:
    void Init(const Ref<Object>&, Name) override {}
    platformType platform() const override { return platformType::desktopStore; }
};
void TestPlatform::describe(Describe<TestPlatform>&) {}

// Takes the login reply, and notes what the menus would redraw for.
class TestLoader : public Component {
    COMPONENT(TestLoader, Component)

public:
    bool hasAnswer = false, hasProfile = false;
    std::vector<std::string> events;

    void ParamsLoaded(const Bytes& reply) {
        hasProfile = applyLoginReply(reply);
        hasAnswer = true;
    }
    void ItemsCubesUpdate() { events.push_back("items"); }
    void WeaponsUpdate() { events.push_back("weapons"); }
    void UpdateChar() { events.push_back("character"); }
    void UpdateName(const std::string& answer) { events.push_back(answer); }
};
void TestLoader::describe(Describe<TestLoader>& loader) {
    loader.method("ParamsLoaded", &TestLoader::ParamsLoaded)
        .method("ItemsCubesUpdate", &TestLoader::ItemsCubesUpdate)
        .method("WeaponsUpdate", &TestLoader::WeaponsUpdate)
        .method("UpdateChar", &TestLoader::UpdateChar)
        .method("UpdateName", &TestLoader::UpdateName);
}

// The persistent services with the real catalogues, without a window.
class ProfileTest : private WithRealtime, public SceneTest {
protected:
    ProfileTest() {
        setLogEcho(LogEcho::nothing);
        // Frames of the root object need the whole program.
        object("Root").add<ObjectsHolderScript>().setEnabled(false);
        startGame();
    }
    ~ProfileTest() override { setLogEcho(LogEcho::problems); }

    // As when the program starts: everything but the server forgets.
    void startGame() {
        for (const Ref<Object>& old : services_) destroy(old);
        frame();
        Object& server = object("Server");
        server.add<ServerScript>();
        TestPlatform& platform = server.add<TestPlatform>();
        platform.playerUID = uid_;
        platform.secret = secret_;
        loader = server.add<TestLoader>();
        services_ = {server, copy(content_->load<Template>("data/Inventory")),
                     copy(content_->load<Template>("data/Profile"))};
        frame();
    }
    void connect(const std::string& address) { Tess::SS->phpServer = address; }
    // False when the reply was refused.
    bool login() {
        loader->hasAnswer = false;
        Tess::SS->LoadPlayersParams(loader->owner(), "ParamsLoaded");
        EXPECT_TRUE(wait([&] { return loader->hasAnswer || Tess::OH->hasFailed(); }));
        return loader->hasAnswer && loader->hasProfile;
    }

    // Until all that was asked for is done, and what followed from it.
    bool waitForAnswers() {
        for (int round = 0; round < 2; ++round) {
            bool isTurn = false;
            Tess::SS->Request({9999, HttpMethod::post}, {*Tess::SS, [&](const std::string&) { isTurn = true; }});
            if (!wait([&] { return isTurn && !Tess::SS->waitingForAnswer; })) return false;
        }
        return true;
    }
    bool wait(const std::function<bool()>& ready) {
        for (int64_t end = milliseconds() + 10'000; !ready();) {
            if (milliseconds() > end) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            http().poll();
            frame(0.001);
        }
        return true;
    }

    Ref<TestLoader> loader;

private:
    Asset<Bundle> content_ = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    std::vector<Ref<Object>> services_;
    const std::string uid_ = "mob@" + toHex(randomBytes(16)), secret_ = toHex(randomBytes(16));
};

std::string body(const std::string& request) { return request.substr(request.find("\r\n\r\n") + 4); }

}

TEST_F(ProfileTest, RequestsAreSignedInTheOrderOfTheirFields) {
    LocalServer server([](const std::string&) { return httpAnswer(200, "the answer is 16"); });
    connect(server.address());
    std::vector<std::string> answers;
    const ServerReply note{*Tess::SS, [&](const std::string& answer) { answers.push_back(answer); }};

    Tess::SS->Request({12, HttpMethod::post, queued, {{"newname", "Bob B"}, {"empty", ""}}}, note);
    ASSERT_TRUE(wait([&] { return answers.size() == 1; }));
    const std::string& key = Tess::SS->phpSecret;
    EXPECT_EQ(body(server.requests()[0]),
              "empty=&newname=Bob+B&requestCode=12&sig=" + md5("empty=newname=Bob BrequestCode=12" + key));

    Tess::GPS->playerId = 7;
    Tess::SS->secret_token = "7.abc";
    Tess::SS->Request(requests::rename("Bob"), note);
    ASSERT_TRUE(wait([&] { return answers.size() == 2; }));
    EXPECT_EQ(body(server.requests()[1]),
              "id=7&newname=Bob&requestCode=12&token=7.abc&sig=" + md5("id=7newname=BobrequestCode=12token=7.abc" + key));
    EXPECT_THAT(server.requests()[1], HasSubstr("Authorization: Bearer 7.abc\r\n"));

    Tess::SS->SetClothes(2, {3, 4});
    ASSERT_TRUE(wait([&] { return Tess::GPS->playerClothes[1] == 4; }));
    EXPECT_THAT(server.requests()[2], HasSubstr("?id=7&requestCode=31&character=2&clothes=3;4&sig=" +
                                                md5("id=7requestCode=31character=2clothes=3;4" + key) + " "));
}

TEST_F(ProfileTest, ShortAnswersAndBrokenConnectionsEndTheRun) {
    struct Case {
        std::string answer;
        int requests;
        bool isOrdinary;
    };
    const std::string cut = "HTTP/1.1 200 OK\r\nContent-Length: 99\r\nConnection: close\r\n\r\n";
    for (const Case& one : {Case{httpAnswer(200, ""), 1, true},
                            {httpAnswer(200, "ban"), 1, false},
                            {httpAnswer(200, "banana"), 1, true},
                            {httpAnswer(200, "error"), 1, false},
                            {httpAnswer(200, "error:v"), 1, false},
                            {httpAnswer(200, "error:123456789"), 1, false},
                            {httpAnswer(200, "error:1234567890"), 1, true},
                            {httpAnswer(500, ""), 1, false},
                            {httpAnswer(503, ""), 2, false},    // of a proxy, while the server is away
                            {httpAnswer(429, ""), 2, false},    // somebody else at this address asks too much
                            {cut, 2, false}}) {
        for (HttpMethod method : {HttpMethod::post, HttpMethod::get}) {
            LocalServer server([&](const std::string&) { return one.answer; });
            Tess::OH->owner()->add<ObjectsHolderScript>().setEnabled(false);    // one that has not failed yet
            Ref<ClientRoot> root = Tess::OH;
            connect(server.address());
            Tess::SS->maxRetransmitCount = 1;
            Patience::usual = 0;
            bool isAnswered = false;
            Tess::SS->Request({6, method}, {*Tess::SS, [&](const std::string&) { isAnswered = true; }});
            ASSERT_TRUE(wait([&] { return isAnswered || root->hasFailed(); })) << one.answer;
            EXPECT_EQ(isAnswered, one.isOrdinary) << one.answer;
            EXPECT_EQ(server.requests().size(), one.requests) << one.answer;
            frame();
            EXPECT_EQ(Tess::SS->waitingForAnswer, !one.isOrdinary);
        }
    }
}

TEST_F(ProfileTest, ALostSignOfLifeEndsNothing) {
    for (const std::string& answer : {httpAnswer(500, ""), httpAnswer(200, "error"), httpAnswer(200, "ban")}) {
        LocalServer server([&](const std::string&) { return answer; });
        connect(server.address());
        Tess::SS->ImHere();
        ASSERT_TRUE(wait([&] { return server.requests().size() == 1; }));
        for (int i = 0; i < 20; ++i) http().poll(0.001f), frame();
        EXPECT_EQ(Tess::OH->hasFailed(), answer == httpAnswer(200, "ban"));
    }
}

TEST_F(ProfileTest, QueuedRequestsTakeTurns) {
    LocalServer server([](const std::string&) { return httpAnswer(200, ""); });
    connect(server.address());
    std::vector<int> order;
    for (int i : {1, 2, 3}) {
        auto answered = [&, i](const std::string&) {
            order.push_back(i);
            EXPECT_EQ(server.requests().size(), static_cast<size_t>(i)) << "the next one starts when this one is done";
            throw std::runtime_error("a callback's mistake is its own");
        };
        Tess::SS->Request({i, HttpMethod::post}, {*Tess::SS, answered});
    }
    ASSERT_TRUE(wait([&] { return order.size() == 3; }));
    EXPECT_THAT(order, ElementsAre(1, 2, 3));
}

TEST_F(ProfileTest, OnlyAGenuineReplyFillsTheProfile) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    EXPECT_EQ(Tess::GPS->playerMoney, 500);
    EXPECT_EQ(Tess::GPS->inventarItems[1], 3);
    EXPECT_TRUE(Tess::GPS->firstVisit);
    EXPECT_EQ(Tess::GPS->playerCharacters[0], 1);
    EXPECT_EQ(Tess::IS->fastInventar[3], FastInventar(InventarType::items, 1));

    startGame();
    connect(server.address("/"));
    ASSERT_TRUE(login());
    EXPECT_FALSE(Tess::GPS->firstVisit);

    const std::string key = Tess::SS->phpSecret, json = R"({"token":"t","phr":1,"r":["","Eve"],"id":1})";
    const std::string forged = protocol::loginReply(json, key + "x"), genuine = protocol::loginReply(json, key);
    EXPECT_FALSE(applyLoginReply(forged));
    EXPECT_EQ(Tess::SS->secret_token, "t") << "what is public is read before";
    EXPECT_EQ(Tess::GPS->playerMoney, 500);
    for (size_t size = 0; size < genuine.size(); ++size) EXPECT_FALSE(applyLoginReply(genuine.substr(0, size)));
    EXPECT_FALSE(applyLoginReply(std::string("\xFF\xFF\xFF\xFF", 4) + genuine.substr(4)));
}

namespace {

std::string flags(const auto& ends, double now) {
    std::string text;
    for (auto end : ends) text += end > now ? '1' : '0';
    return text.substr(0, text.find_last_of('1') + 1);
}

// All that purchases change.
std::string state() {
    const GameParamsScript& profile = *Tess::GPS;
    const double now = gameTime();
    std::string text = std::to_string(profile.playerMoney) + " items " +
                       DataUtils::Join({profile.inventarItems.begin(), profile.inventarItems.begin() + 26}, ';');
    text += " weapons " + flags(profile.inventarWeapons, now) + " special " + flags(profile.inventarSpecItems, now);
    text += " skins " + flags(profile.playerSkins, 0) + " clothes " + flags(profile.playerIsClothes, 0);
    text += " characters " + flags(profile.playerCharacters, 0) + " looks " + flags(profile.hasAppearance, 0);
    text += " parameters " +
            DataUtils::Join({profile.playerHealth, profile.playerArmor, profile.playerSpeed, profile.playerDefend}, ';');
    text += " paints " + flags(profile.weaponsSkin, 0) + " " + DataUtils::Join(profile.weaponsCurrentSkin, ';');
    text += " rifle " + std::to_string(Tess::IS->weaponParams[3]->DeltaShot) + " " +
            std::to_string(Tess::IS->weaponParams[3]->initialAmount);
    text +=
        " name " + profile.playerName + (profile.isVIP() ? " VIP" : "") + " as " + std::to_string(profile.playerCharacter);
    for (const FastInventar& slot : Tess::IS->fastInventar)
        text += " " + std::to_string(slot.Type) + ":" + std::to_string(slot.Num);
    return text;
}

}

TEST_F(ProfileTest, TheServerKeepsWhatThePlayerBuys) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    const std::string account = std::to_string(Tess::GPS->playerId);
    server.command("set " + account + " money 20000");
    server.command("set " + account + " w3 1");
    auto agree = [&](const std::string& after) {
        const std::string played = state();
        startGame();
        connect(server.address("/"));
        ASSERT_TRUE(login());
        EXPECT_EQ(state(), played) << after;
    };
    startGame();
    connect(server.address("/"));
    ASSERT_TRUE(login());

    struct Purchase {
        const char* what;
        std::function<void(ServerScript& server)> buy;
        int price;
    };
    auto payPack = [&] { server.command("set " + account + " pack 9"); };
    const Purchase purchases[] = {
        {"items", [](auto&) { buyItem(1, 2); }, 60},
        {"a weapon", [](auto&) { buyWeapon(9, 2); }, 200},
        {"a special item", [](auto& server) { server.BuySpecItem(0, 1); }, 50},
        {"a skin", [](auto& server) { server.BuySkin(1); }, 150},
        {"clothes", [](auto& server) { server.BuyClothes(1); }, 100},
        {"a parameter", [](auto& server) { server.UpgradeParam(0, 0, 100); }, 100},
        {"ammunition", [](auto& server) { server.BuyBullets(3, 0, 150); }, 150},
        {"an upgrade", [](auto& server) { server.UpgradeWeapon(3, 2, 0, 120); }, 120},
        {"VIP", [](auto& server) { server.BuyVIP(0); }, 200},
        {"what he can't pay", [](auto&) { buyItem(7, 999); }, 0},
        {"what is above his level", [](auto&) { buyWeapon(15, 2); }, 0},
        {"what isn't for sale", [](auto&) { buyWeapon(14, 2); }, 0},
        {"a name", [](auto& server) { server.SaveNewName(0, "Ann"); }, 0},
        {"a quick slot", [](auto&) { Tess::IS->putToFastInvetar({InventarType::weapons, 9}); }, 0},
        {"a gift", [](auto& server) { server.giveItem({InventarType::items, 0}, 1); }, 0},
        {"gold", [](auto& server) { server.giveGold(5); }, -5},
        {"a pack", [&](auto&) { payPack(), Tess::IS->PackAnswer(); }, 0},
        {"another character", [](auto&) { Tess::GPS->SetSelectCharacter(2, 0, {}); }, 0},
        {"a skin of his own character", [](auto& server) { server.BuySkin(5); }, 150},
        {"a skin of somebody else", [](auto& server) { server.BuySkin(3); }, 150},
        {"the paint of a weapon",
         [&](auto& shop) {
             server.command("set " + account + " q1 1");
             Tess::GPS->weaponsSkin[1] = 1;
             shop.UseWeaponSkin(3, 1);
         },
         0},
        {"a payment",
         [&](auto&) {
             server.command("set " + account + " money " + std::to_string(Tess::GPS->playerMoney + 25));
             Tess::IS->PaymentAnswer();
         },
         -25},
        {"a gift with its whole answer", [](auto&) { Tess::IS->giveItem(0, 1); }, 0},
        {"the use of an item", [](auto&) { Tess::IS->UseItem(9); }, 0},
    };
    for (const Purchase& one : purchases) {
        const int money = Tess::GPS->playerMoney;
        one.buy(*Tess::SS);
        ASSERT_TRUE(waitForAnswers()) << one.what;
        EXPECT_EQ(money - Tess::GPS->playerMoney, one.price) << one.what;
        agree(one.what);
    }
}

TEST_F(ProfileTest, ALostAnswerIsAskedForAgainAndPaidOnce) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    server.command("lose 2");
    buyItem(1, 1);
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(Tess::GPS->playerMoney, 470);
    EXPECT_EQ(Tess::GPS->inventarItems[1], 4);

    server.kill();
    server.restart();
    connect(server.address("/"));
    const std::string before = state();
    ASSERT_TRUE(login());
    EXPECT_EQ(state(), before);
}

TEST_F(ProfileTest, ARoundOfTheInfectionReachesTheAccount) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    BattleControllerScript& battle = object("Battle").add<BattleControllerScript>();
    PlayerScript& avatar = object("Player").add<PlayerScript>();
    battle.setEnabled(false);
    avatar.setEnabled(false);
    avatar.team = 1;
    avatar.KillZombi = 8;
    battle.ps = avatar;
    battle.playersInfo.resize(4);
    battle.object().add<Intermission>().CalculatePlayerStat(1);
    EXPECT_EQ(avatar.Score, 60);
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(Tess::GPS->playerMoney, 530);
    EXPECT_EQ(Tess::GPS->glory, 4);
    const std::string before = state();
    ASSERT_TRUE(login());
    EXPECT_EQ(state(), before);
}

TEST_F(ProfileTest, ReportsOfABattleCountOnceAlthoughTheGameEndsBeforeTheAnswer) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    EndGameStats round;
    round.NewDeltaDollar = 20;
    for (const bool hasArrived : {true, false}) {
        if (hasArrived)
            server.command("lose 9");
        else
            server.kill();
        Tess::GPS->EndRound(static_cast<int>(GameType::hide), round, {});
        for (const Asset<TaskDesc>& task : TaskBox::tasks) {
            task->add(0, 1);
            tellTask(task);
        }
        const std::string address = Tess::SS->phpServer + Tess::SS->mainPhpScript;
        EXPECT_EQ(outbox::letters(address).size(), 1 + TaskBox::tasks.size()) << "they are on the device";
        wait([&, end = milliseconds() + 200] { return milliseconds() > end; });
        startGame();
        if (hasArrived)
            server.command("lose 0");
        else
            server.restart();
        server.command("pass 300");    // time for another round
        connect(server.address("/"));
        ASSERT_TRUE(login());
        EXPECT_EQ(Tess::GPS->playerMoney, hasArrived ? 520 : 540);
        for (const Asset<TaskDesc>& task : TaskBox::tasks) EXPECT_EQ(task->reached(0), hasArrived ? 1 : 2) << task->id;
    }
    ASSERT_TRUE(login());
    EXPECT_EQ(Tess::GPS->playerMoney, 540);
}

TEST_F(ProfileTest, BannedPlayersAndOldGamesSeeWhy) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    server.command("ban " + std::to_string(Tess::GPS->playerId));
    buyItem(1, 1);
    EXPECT_TRUE(wait([] { return Tess::OH->hasFailed(); }));
    EXPECT_EQ(Tess::GPS->playerMoney, 500);

    Tess::OH->owner()->add<ObjectsHolderScript>().setEnabled(false);
    server.command("version 325");
    EXPECT_FALSE(login());
    EXPECT_TRUE(Tess::OH->hasFailed());
}

TEST_F(ProfileTest, TheTaskOfTheDayStaysTheSameOnADeviceWithAWrongClock) {
    ServerProcess server;
    server.command("pass 86400");
    std::set<int> offered;
    for (int start = 0; start < 8; ++start) {
        startGame();
        connect(server.address("/"));
        ASSERT_TRUE(login());
        for (const Asset<TaskDesc>& task : Tess::OH->tasks) {
            if (task->daily) offered.insert(task->id);
        }
    }
    EXPECT_EQ(offered.size(), 1u);
}

TEST_F(ProfileTest, OnlyGenuineAnswersAreBooked) {
    constexpr int64_t then = 1'600'000'000;
    GameParamsScript& profile = *Tess::GPS;
    profile.playerId = 7;
    auto answer = [&](const char* status, std::vector<std::string> fields) {
        return protocol::signedAnswer(status, 7, fields, then, Tess::SS->phpSecret);
    };
    const std::string weapons = answer("0", {"90", "0", "0;1"});
    std::string forged = weapons;
    forged[4] = '8';
    Tess::IS->BuyWeaponDone(forged);
    EXPECT_EQ(profile.playerMoney, 0);
    EXPECT_TRUE(loader->events.empty());

    Tess::IS->BuyWeaponDone(weapons);
    EXPECT_EQ(profile.playerMoney, 90);
    EXPECT_TRUE(Tess::IS->fastInventar.contains({InventarType::weapons, 1})) << "a new weapon is carried at once";
    EXPECT_EQ(Tess::SS->serverTime, then);
    EXPECT_EQ((ServerTime{then, 9}.onGameClock(then - 8)), 0) << "1 is for ever";

    Tess::IS->BuyItemDone(answer("1", {"5", "0", "9;9"}));
    EXPECT_EQ(profile.playerMoney, 90) << "refused";
    EXPECT_THAT(loader->events, ElementsAre("weapons"));
}

TEST_F(ProfileTest, WhatTheServerRefusesIsTakenBack) {
    LocalServer server([](const std::string&) { return httpAnswer(200, "0"); });
    connect(server.address());
    GameParamsScript& profile = *Tess::GPS;
    profile.characterXp[0] = 150;
    profile.CharacterUpgrade(0, 100, {});
    EXPECT_EQ(profile.characterLvl[0], 1) << "at once";
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(profile.characterLvl[0], 0);
    EXPECT_EQ(profile.usedCard[0][0].levelCard, 0);

    profile.playerCharacters[0] = 1;
    profile.SetSelectCharacter(2, 1, {});
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(profile.appearance[0], 0) << "the look was for another one";

    profile.GiveCharacter(1);
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(profile.playerCharacters[1], 0) << "the next start tries again";
    EXPECT_THAT(server.requests(), testing::Contains(HasSubstr("box_id=-1&cards=0%3B0%3B1&")));
}

TEST_F(ProfileTest, WishesWaitTheirTurnAndNoneIsFulfilledTwice) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());                                      // with 500 coins
    for (int press = 0; press < 3; ++press) buyItem(1, 10);    // for 300
    EXPECT_TRUE(Tess::SS->isAwaited(wishFor("item", 1)));
    buyWeapon(9, 2);    // for the last 200
    buyItem(9, 1);      // no longer fits
    ASSERT_TRUE(waitForAnswers());
    EXPECT_EQ(Tess::GPS->playerMoney, 0);
    EXPECT_EQ(Tess::GPS->inventarItems[1], 13);
    EXPECT_TRUE(Tess::GPS->hasWeapon(9));
    EXPECT_EQ(Tess::GPS->inventarItems[9], 3);
    EXPECT_FALSE(Tess::SS->isAwaited(wishFor("item", 1)));
    EXPECT_FALSE(Tess::SS->isAwaited(wishFor("item", 9)));
}

TEST_F(ProfileTest, AnAnswerReachesOnlyWhoStillExists) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    TestLoader& page = object("Page").add<TestLoader>();
    bool isTold = false;
    Tess::SS->UpgradeParam(0, 0, 100, {page, [&](const std::string&) { isTold = true; }});
    destroy(page.owner());
    ASSERT_TRUE(waitForAnswers());
    EXPECT_FALSE(isTold);
    EXPECT_EQ(Tess::GPS->playerHealth, 1) << "booked all the same";
}

TEST_F(ProfileTest, AShortAbsenceOfTheServerIsWaitedFor) {
    ServerProcess server;
    connect(server.address("/"));
    ASSERT_TRUE(login());
    server.kill();
    buyItem(1, 1);
    const int64_t back = milliseconds() + 300;
    ASSERT_TRUE(wait([&] { return milliseconds() > back; }));
    server.restart();
    connect(server.address("/"));
    ASSERT_TRUE(waitForAnswers());
    EXPECT_FALSE(Tess::OH->hasFailed());
    EXPECT_EQ(Tess::GPS->inventarItems[1], 4);
}

TEST_F(ProfileTest, FriendsHaveAccountsFirstAndNamesLater) {
    LocalServer server([](const std::string& request) {
        const bool asksForFriends = request.find("requestCode=905") != request.npos;
        return httpAnswer(200,
                          asksForFriends ? "1abc^17^2^18" : R"({"p":[{"id":"17","name":"Eve"},{"id":"99","name":"Bob"}]})");
    });
    connect(server.address());
    for (int time = 0; time < 2; ++time) {
        Tess::OH->UpdateFriendList();
        ASSERT_TRUE(waitForAnswers());
        ASSERT_EQ(Tess::OH->friends.size(), 2u);
    }
    EXPECT_EQ(Tess::OH->FriendID(17)->uid, "abc");
    EXPECT_EQ(Tess::OH->FriendID(17)->name, "Eve");
    EXPECT_EQ(Tess::OH->FriendID(18)->relation, 2);
    EXPECT_EQ(Tess::OH->FriendID(18)->name, "");
    EXPECT_FALSE(Tess::OH->FriendID(99));
    EXPECT_THAT(server.requests().at(2), HasSubstr("ids=17%2C18&requestCode=906"));
}

TEST_F(ProfileTest, OnlyAWholeAnswerChangesTheBalance) {
    struct {
        const char *method, *answer;
        int money;
    } answers[] = {{"GetPlayerMoneyDone", "0^0^10^20^0^0", 20},
                   {"GetPlayerMoneyDone", "0^0^10^30^0^0^0", 20},
                   {"GetPlayerMoneyDone", "0^0^10^x^0^0", 20},
                   {"MissionEnd", R"({"avail":[30,40],"mission":11,"score":5})", 40},
                   {"MissionEnd", R"({"avail":[30,50],"mission":11})", 40},
                   {"TaskEnd", R"({"avail":[30,60],"task":3,"score":5})", 60},
                   {"TaskEnd", R"({"avail":[70],"task":3,"score":5})", 60}};
    for (const auto& [method, answer, money] : answers) {
        Tess::OH->owner()->send(method, answer);
        EXPECT_EQ(Tess::GPS->playerMoney, money) << answer;
    }
}

TEST_F(ProfileTest, ASkinOnlySelectsACharacterThatThePlayerHas) {
    GameParamsScript& profile = *Tess::GPS;
    profile.playerCharacters = {1, 0, 1, 0};
    struct {
        int skin, character;
    } cases[] = {{5, 2}, {1, 0}, {4, 2}, {3, 2}, {6, 2}, {-1, 2}, {99, 2}, {0, 0}};
    for (auto [skin, character] : cases) {
        wearSkin(profile, *Tess::IS, skin);
        EXPECT_EQ(profile.playerCharacter, character) << skin;
    }
}

TEST_F(ProfileTest, WhoseLanguageIsMissingReadsEnglish) {
    GameParamsScript& profile = *Tess::GPS;
    Localize::RankName.clear();
    profile.SetLocale("fr_FR");
    for (int i = 0; i < 10; ++i) http().poll(0.001f), frame();
    EXPECT_EQ(profile.locale(), "en_US");
    EXPECT_EQ(Localize::RankName[0], "Newcomer");
    profile.SetLocale("ru_RU");
    EXPECT_EQ(profile.locale(), "ru_RU");
    profile.SetLocale("fr_FR");
    EXPECT_EQ(profile.locale(), "ru_RU") << "better than a third language";
    profile.SetLocale("en_US");
}

TEST_F(ProfileTest, AThingCanBeBoughtAtItsLevelOrUnlocked) {
    const FastInventar first(InventarType::items, 0), second(InventarType::items, 1), other(InventarType::items, 2);
    auto& items = Tess::IS->itemDesc;
    for (int i : {0, 1, 2}) items[i]->page = i == 2;
    items[0]->needLevel = items[1]->needLevel = 5;
    items[0]->Hidden = false;
    Tess::GPS->playerLevel = 3;
    EXPECT_FALSE(Tess::IS->canBuy(first));
    EXPECT_TRUE(Tess::IS->needUnlock(second)) << "the one before it on its page is locked";
    EXPECT_FALSE(Tess::IS->needUnlock(other));
    Tess::GPS->itemUnlock.set(0, true);
    EXPECT_TRUE(Tess::IS->canBuy(first));
    EXPECT_FALSE(Tess::IS->needUnlock(second));
    EXPECT_FALSE(Tess::IS->canBuy(second));
    Tess::GPS->playerLevel = 4;
    EXPECT_TRUE(Tess::IS->canBuy(second)) << "levels are shown from 1 on";
}

TEST_F(ProfileTest, GloryAndExperienceHaveTheirSteps) {
    struct {
        int rating, league;
    } leagues[] = {{0, 0}, {5, 1}, {10, 1}, {11, 2}, {99, 10}, {100, 11}, {599, 15}, {600, 0}, {650, 5}};
    for (auto [rating, league] : leagues) EXPECT_EQ(GameParamsScript::ligaIntForRating(rating), league) << rating;

    GameParamsScript& profile = *Tess::GPS;
    struct {
        int collected, next;
    } steps[] = {{0, 5}, {5, 10}, {100, 110}, {190, 200}, {1000, 1100}, {5900, 6000}, {6000, 7000}, {7000, 7000}};
    for (auto [collected, next] : steps) {
        profile.lastGloryOpen = collected;
        profile.CalcNextGlory();
        EXPECT_EQ(profile.nextGloryOpen, next) << collected;
    }

    std::map<int, std::string> track;
    for (const GloryReward& reward : gloryTrack(profile.gloryGradation, {1, 2, 3}))
        track[reward.threshold] = reward.thing.ToString() + "+" + std::to_string(reward.money);
    const std::pair<int, const char*> rewards[] = {{5, "i17+0"},    {10, "k1+0"},    {15, "$0+100"},  {20, "i17+0"},
                                                   {200, "k2+0"},   {300, "k3+0"},   {1500, "i18+0"}, {3000, "i19+0"},
                                                   {3100, "i17+0"}, {3300, "i18+0"}, {3600, "i19+0"}, {6000, "i19+0"}};
    for (const auto& [threshold, reward] : rewards) EXPECT_EQ(track[threshold], reward) << threshold;
    EXPECT_EQ(gloryTrack({{100, 50}, {200, 0}}, {}).size(), 2u) << "a rule that leads nowhere ends it";

    for (int i = 0; i < 17; ++i) profile.printMessage("line " + std::to_string(i / 2 * 2), Color{1, 1, 1, 1});
    EXPECT_EQ(profile.MessagesStrs.size(), 9u) << "one that comes again is dropped";
}

#include "engine/base/files.h"
#include "services/front/ServerLog.h"
#include "tests/services/GameServerTest.h"

#include <gmock/gmock.h>

using namespace tess;
using testing::EndsWith;
using testing::StartsWith;

namespace {

const Form oneGrenade(const Player& player) { return player.form(6, {{"itemnum", "1"}, {"itemscount", "1"}}); }

}

TEST_F(GameServerTest, AGuestKeepsHisAccountByHisSecret) {
    Json first = login(ann);
    EXPECT_EQ(first["r"].size(), protocol::record::size);
    EXPECT_EQ(first["r"][protocol::record::money].as<int>(), 500);
    EXPECT_EQ(first["f"].text(), "1");
    int64_t id = ann.id;
    EXPECT_EQ(login(ann)["f"].text(), "0");
    EXPECT_EQ(ann.id, id);

    Player thief = ann;
    thief.secret = bob.secret;
    EXPECT_EQ(send(thief, thief.loginForm()), "error");
    for (const char* uid : {"", "mob@", "gpg@1234", "mob@0123456789ABCDEF0123456789ABCDEF"}) {
        Player other;
        other.uid = uid;
        EXPECT_EQ(send(other, other.loginForm()), "error") << uid;
    }
}

TEST_F(GameServerTest, OnlyTheTokenOfALoginOpensAnAccount) {
    login(ann);
    login(bob);
    Player stranger = ann, half = ann;
    stranger.token = std::to_string(ann.id) + bob.token.substr(bob.token.find('.'));
    half.token.pop_back();
    for (const Player& player : {stranger, half, Player()}) EXPECT_EQ(send(player, oneGrenade(player)), "error");

    Player liar = bob;    // names another account than his own
    liar.id = ann.id;
    EXPECT_THAT(send(liar, oneGrenade(liar)), StartsWith("0^0^470^0^2;4;"));
    EXPECT_THAT(state(ann), StartsWith("500 2;3;"));
}

TEST_F(GameServerTest, AGameThatStaysOpenOutlivesStartsElsewhere) {
    login(ann);
    Player elsewhere = ann;
    for (int start = 0; start < 90; ++start) {
        elsewhere.token.clear();
        login(elsewhere);
        if (start % 30 == 0)
            send(ann, ann.form(32, {}), protocol::newKey(), HttpMethod::get);    // it tells that it is there
    }
    EXPECT_THAT(send(ann, oneGrenade(ann)), StartsWith("0^0^470^"));
}

TEST_F(GameServerTest, AGameTellsThatItIsThereBeforeItsPlayerSignsIn) {
    auto tell = [&] { return send(ann, ann.form(32), protocol::newKey(), HttpMethod::get); };
    EXPECT_EQ(tell(), "1");
    login(ann);
    EXPECT_EQ(tell(), "1");
    ann.token = "1.of another time";
    EXPECT_EQ(tell(), "error");
}

TEST_F(GameServerTest, ARefusalIsLoggedWithItsRequestAndAccount) {
    login(ann);
    std::string log;
    setLogReceiver([&](const std::string& text, const std::string&, LogKind) { log += text + "\n"; });
    send(ann, 6, {{"itemnum", "grenade"}, {"itemscount", "1"}});
    Player thief = ann;
    thief.secret = bob.secret;
    thief.token.clear();
    send(thief, thief.loginForm());
    setLogReceiver({});
    EXPECT_THAT(log, testing::HasSubstr("refused request 6 of account 1 with "));
    EXPECT_THAT(log, testing::HasSubstr("refused request 1 for account 1 with a wrong secret"));
}

TEST(ServerLog, ManyProblemsLeaveFewLines) {
    ServerLog log;
    size_t lines = 0;
    std::string last;
    for (int second = 0; second < 3600; ++second) {
        for (int i = 0; i < 10; ++i) {
            const std::string line = log.write("nonsense", "", LogKind::warning, second);
            if (!line.empty()) ++lines, last = line;
        }
    }
    EXPECT_LT(lines, 500u);
    EXPECT_THAT(last,
                testing::ContainsRegex(
                    "^[0-9-]+ [0-9:]+ 99 lines like the next one were left out\n[0-9-]+ [0-9:]+ warning: nonsense\n$"));
    EXPECT_THAT(log.write("the disk is full", "", LogKind::error, 3600), testing::EndsWith("error: the disk is full\n"));
}

TEST_F(GameServerTest, ARequestThatComesAgainIsPaidOnce) {
    std::string key = protocol::newKey();
    const Form login = ann.loginForm();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ann.readLogin(send(ann, login, key))["f"].text(), "1");

    key = protocol::newKey();
    std::string answer = send(ann, oneGrenade(ann), key);
    EXPECT_EQ(send(ann, oneGrenade(ann), key), answer);
    EXPECT_THAT(state(ann), StartsWith("470 2;4;"));
    send(ann, oneGrenade(ann));
    EXPECT_THAT(state(ann), StartsWith("440 2;5;"));
    EXPECT_EQ(send(ann, ann.form(12, {{"newname", "Ann"}}), key), "error");
    EXPECT_EQ(send(ann, oneGrenade(ann), ""), "error");
}

TEST_F(GameServerTest, PricesAndBoundsAreTheServersOwn) {
    login(ann);
    struct Case {
        protocol::Fields fields;
        std::string answer, state;
    };
    for (const Case& one : {Case{{{"itemnum", "1"}, {"itemscount", "16"}}, "0^0^20^0^2;19;", "20 2;19;"},
                            {{{"itemnum", "1"}, {"itemscount", "1"}}, "1^0^20^0^2;19;", "20 2;19;"},
                            {{{"itemnum", "1"}, {"itemscount", "-1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "17"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "26"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"itemnum", "-1"}, {"itemscount", "1"}}, "1^0^20^", "20 2;19;"},
                            {{{"give", "i0;5"}}, "1", "20 7;19;"},
                            {{{"give", "0;1"}}, "0", "20 7;19;"},
                            {{{"give", "i2;1"}}, "0", "20 7;19;"},
                            {{{"give", ""}}, "0", "20 7;19;"},
                            {{{"gold", "100"}}, "1", "120 7;19;"},
                            {{{"gold", "-100"}}, "0", "120 7;19;"},
                            {{{"gold", "4901"}}, "0", "120 7;19;"}}) {
        EXPECT_THAT(send(ann, 6, one.fields), StartsWith(one.answer));
        EXPECT_THAT(state(ann), StartsWith(one.state)) << one.fields[0].second;
    }
    EXPECT_EQ(send(ann, 9999, {}), "0");
}

TEST_F(GameServerTest, OnlyThePlayerHimselfHasNoNameUntilHeChoosesOne) {
    const std::string given = "Player " + std::to_string((login(ann), ann.id));
    EXPECT_EQ(login(ann)["r"][protocol::record::name].text(), "");
    EXPECT_EQ(login(ann)["nick"].text(), given);
    login(bob);
    EXPECT_NE(send(bob, 906, {{"ids", std::to_string(ann.id)}}).find(given), std::string::npos);
    EXPECT_EQ(send(ann, 12, {{"newname", given}}), "1;" + given);
    EXPECT_EQ(login(ann)["r"][protocol::record::name].text(), given);
}

TEST_F(GameServerTest, ANameIsCleanAndBelongsToOne) {
    login(ann);
    login(bob);
    EXPECT_EQ(send(ann, 12, {{"newname", "Аня Ann"}}), "1;Аня Ann");
    EXPECT_EQ(send(ann, 12, {{"newname", "аня ANN"}}), "1;аня ANN");
    for (const char* name :
         {"Аня Ann", "Aня Аnn", "", "Al", "a;b", "[ff]x", "a  b", " ab", "1^2^", "a\nbc", "123456789012345678901"})
        EXPECT_EQ(send(bob, 12, {{"newname", name}}), "0") << name;
    EXPECT_EQ(send(ann, 12, {{"newname", "Ivan 10"}}), "1;Ivan 10");
    EXPECT_EQ(send(bob, 12, {{"newname", "lvan 1O"}}), "0") << "it looks the same";
}

TEST_F(GameServerTest, BannedPlayersAndOldGamesAreSentAway) {
    login(ann);
    login(bob);
    server.ban(ann.uid);
    EXPECT_EQ(send(ann, oneGrenade(ann)), "ban");
    EXPECT_EQ(send(ann, ann.loginForm()), "ban");
    EXPECT_EQ(send(bob, bob.form(32), protocol::newKey(), HttpMethod::get), "1");
    server.setLeastBuild(325);
    EXPECT_EQ(send(bob, bob.loginForm()), "error:v");
}

TEST_F(GameServerTest, TestsSetFields) {
    login(ann);
    server.set(ann.uid, "money", "7");
    server.set(std::to_string(ann.id), "i2", "4");
    EXPECT_THAT(state(ann), StartsWith("7 2;3;4;"));
    server.set(ann.uid, "name", "");
    EXPECT_THROW(server.set("nobody", "money", "1"), std::invalid_argument);
    EXPECT_THROW(server.set(ann.uid, "secret", "1"), std::invalid_argument);
    EXPECT_THROW(server.set(ann.uid, "", "1"), std::invalid_argument);
}

// Each kind of purchase: its answer, and what the next login tells of it.
TEST_F(GameServerTest, WhatWasBoughtStays) {
    login(ann);
    server.set(ann.uid, "money", "10100");
    server.set(ann.uid, "w3", "1");
    auto get = [&](int code, const protocol::Fields& fields) {
        return send(ann, ann.form(code, fields), protocol::newKey(), HttpMethod::get);
    };
    auto owned = [&](const char* request) { return login(ann)["owned"][request].text(); };

    server.set(ann.uid, "level", "1");
    EXPECT_THAT(get(27, {{"weaponnum", "15"}, {"tarif", "2"}}), StartsWith("1^0^10100^")) << "above his level";
    server.set(ann.uid, "level", "2");
    EXPECT_THAT(get(27, {{"weaponnum", "15"}, {"tarif", "2"}}), StartsWith("0^0^9400^0^0;0;0;1;0;0;0;0;0;0;0;0;0;0;0;1;"));
    EXPECT_THAT(get(27, {{"weaponnum", "15"}, {"tarif", "2"}}), StartsWith("1^0^9400^")) << "he has it";
    EXPECT_THAT(get(27, {{"weaponnum", "14"}, {"tarif", "2"}}), StartsWith("1^0^9400^")) << "only found in cases";
    EXPECT_THAT(get(27, {{"weaponnum", "-1"}, {"tarif", "2"}}), StartsWith("1^0^9400^"));
    server.set(ann.uid, "level", "0");
    EXPECT_THAT(owned("27"), StartsWith("0;0;0;1;0;0;0;0;0;0;0;0;0;0;0;1;0;"));

    EXPECT_THAT(get(28, {{"specitemnum", "1"}, {"tarif", "0"}}), StartsWith("0^0^9390^0^0;"));
    EXPECT_GT(std::stoll(owned("28").substr(2)), 1'600'000'000);
    EXPECT_THAT(get(28, {{"specitemnum", "1"}, {"tarif", "3"}}), StartsWith("1^0^9390^"));

    server.set(ann.uid, "money", "9590");
    EXPECT_THAT(get(28, {{"specitemnum", "0"}, {"tarif", "2"}}), StartsWith("0^0^9390^0^1;"));
    EXPECT_THAT(get(28, {{"specitemnum", "0"}, {"tarif", "0"}}), StartsWith("1^0^9390^0^1;")) << "it is his for good";

    server.set(ann.uid, "money", "9540");
    for (int times = 0; times < 2; ++times)
        EXPECT_EQ(send(ann, 701, {{"weaponId", "3"}, {"index", "0"}}), R"({"money":9390})") << "paid once";
    EXPECT_EQ(send(ann, 701, {{"weaponId", "1"}, {"index", "0"}}), R"({"error":1})") << "made for another weapon";

    EXPECT_THAT(get(10, {{"skinnum", "3"}}), StartsWith("0^0^9240^0^0;0;0;1;"));
    EXPECT_THAT(get(30, {{"clothesnum", "1"}}), StartsWith("0^0^9140^0^0;1;"));
    EXPECT_THAT(get(14, {{"typebullets", "3"}, {"tarif", "0"}}), StartsWith("0^0^8990^0^0;0;0;1;"));
    EXPECT_THAT(get(14, {{"typebullets", "3"}, {"tarif", "2"}}), StartsWith("1^")) << "one step after another";
    EXPECT_THAT(get(9, {{"paramnum", "0"}}), StartsWith("0^0^8890^0^0^1;0;0;0^"));
    EXPECT_THAT(get(34, {{"paramnum", "0"}}), StartsWith("1^")) << "his level is reached";
    get(9, {{"paramnum", "0"}});
    EXPECT_THAT(get(9, {{"paramnum", "0"}}), StartsWith("1^0^8690^"));
    EXPECT_THAT(get(34, {{"paramnum", "0"}}), StartsWith("0^0^7990^0^0^3;0;0;0^")) << "early, at twice the price";
    EXPECT_EQ(owned("10"), "0;0;0;1;0;0;0;0");
    EXPECT_EQ(owned("9"), "3;0;0;0");

    Json upgrade = Json::parse(send(ann, 700, {{"weapon", "3"}, {"q", "2"}}));
    EXPECT_EQ(upgrade["money"], Json::array(7870, 7870));
    EXPECT_EQ(upgrade["wp"], Json::object({{"3_2", 1}}));
    EXPECT_EQ(login(ann)["wpu"]["3_2"], Json(1));
    for (const char* weapon : {"14", "99", "-1"})
        EXPECT_EQ(send(ann, 700, {{"weapon", weapon}, {"q", "2"}}), R"({"error":1})");
    EXPECT_EQ(send(ann, 700, {{"weapon", "3"}, {"q", "4"}}), R"({"error":1})");

    EXPECT_EQ(get(23, {{"vipnum", "0"}}), "1");
    EXPECT_EQ(get(23, {{"vipnum", "3"}}), "0");
    EXPECT_THAT(send(ann, 23, {}), StartsWith("0^0^7670^"));
    EXPECT_GT(login(ann)["r"][protocol::record::vipEnd].as<int64_t>(), 1'600'000'000);

    server.set(ann.uid, "pack", "9");
    Json packs = Json::parse(send(ann, 1001, {}));
    EXPECT_EQ(packs["k"], Json::array(1, 0, 1, 0));
    EXPECT_EQ(packs["t"].kind(), Json::Kind::text);
}

// Members may be anybody, and send any number.
TEST_F(GameServerTest, NothingSoldBringsCoins) {
    login(ann);
    server.set(ann.uid, "level", "20");
    constexpr const char* money = "100000";
    struct Sale {
        HttpMethod method;
        int code;
        const char *first, *second;
    };
    const Sale sales[] = {{HttpMethod::post, 6, "itemnum", "itemscount"}, {HttpMethod::get, 27, "weaponnum", "tarif"},
                          {HttpMethod::post, 700, "weapon", "q"},         {HttpMethod::post, 701, "weaponId", "index"},
                          {HttpMethod::post, 702, "weaponId", "index"},   {HttpMethod::get, 14, "typebullets", "tarif"},
                          {HttpMethod::get, 28, "specitemnum", "tarif"},  {HttpMethod::get, 23, "vipnum", ""},
                          {HttpMethod::get, 10, "skinnum", ""},           {HttpMethod::get, 30, "clothesnum", ""},
                          {HttpMethod::get, 9, "paramnum", ""},           {HttpMethod::get, 34, "paramnum", ""},
                          {HttpMethod::post, 801, "char", "price"},       {HttpMethod::post, 36, "itemCode", "needLevel"},
                          {HttpMethod::post, 910, "box_id", ""},          {HttpMethod::post, 1102, "product", ""}};
    const char* numbers[] = {"-9223372036854775808", "-2147483648",         "-1", "0", "1", "3", "1000",
                             "2147483647",           "9223372036854775807", "",   "x"};
    for (const Sale& sale : sales) {
        for (const char* first : numbers) {
            for (const char* second : numbers) {
                server.set(ann.uid, "money", money);
                protocol::Fields fields{{sale.first, first}};
                if (*sale.second) fields.emplace_back(sale.second, second);
                const std::string answer = send(ann, ann.form(sale.code, fields), protocol::newKey(), sale.method);
                const std::string balance = send(ann, ann.form(8), protocol::newKey(), HttpMethod::get);
                EXPECT_LE(std::stoll(balance.substr(4)), std::stoll(money))
                    << sale.code << " " << first << " " << second << ": " << answer;
                if (!*sale.second) break;
            }
        }
    }
}

// Lists have a queue of their own, since they take long. No purchase may wait behind them.
TEST_F(GameServerTest, AListIsNeverReadInTheQueueOfPurchases) {
    login(ann);
    auto ask = [&](const char* code, const char* other) {
        const protocol::Fields fields{{"mode", "xp"}, {other, "201"}, {"requestCode", code}};
        Form form;
        for (const auto& [name, value] : fields) form.add(name, value);
        return send(ann, form.add("sig", protocol::signature(fields, protocol::signingKey())));
    };
    EXPECT_TRUE(ask("201", "x").starts_with("{"));
    EXPECT_EQ(ask("0201", "x"), "error");
    EXPECT_EQ(ask("1001", "xrequestCode"), "error") << "nor is anything else done in the queue of lists";
}

// The report of a round.
static protocol::Fields roundOf(const char* experience, const std::string& crc = protocol::roundCheck(4),
                                const char* game = "10") {
    return {{"deltaexp", experience}, {"deltafrags", "3"}, {"deltakills", "1"}, {"deltamoney", "60"}, {"dead", "2"},
            {"hide", "1;-4"},         {"game", game},      {"crc", crc}};
}

TEST_F(GameServerTest, CharactersGrowByWhatRoundsCanYield) {
    login(ann);
    server.set(ann.uid, "money", "1000");
    server.set(ann.uid, "glory", "100");
    EXPECT_EQ(send(ann, 815, roundOf("50", "00")), "1") << "a changed report";
    EXPECT_EQ(send(ann, 815, roundOf("50")), "0^0^96^4^1060^0");
    EXPECT_EQ(send(ann, 815, roundOf("50")), "0^0^96^4^1060^0") << "nobody plays two rounds in a second";
    server.passTime(60);
    EXPECT_EQ(send(ann, 801, {{"char", "0"}, {"price", "0"}}), "0") << "not enough experience";
    EXPECT_EQ(send(ann, 815, roundOf("999999")), "0^0^92^8^1120^2");
    EXPECT_EQ(send(ann, 801, {{"char", "0"}, {"price", "0"}}), R"(1{"price":100})");
    const Json character = login(ann)["chars"][0];
    EXPECT_EQ(character["exp"], Json(950));
    EXPECT_EQ(character["level"], Json(1));

    EXPECT_EQ(send(ann, 804, {{"skin", "2"}, {"appearance", "0"}}), "10") << "not his";
    server.set(ann.uid, "k2", "1");
    EXPECT_EQ(send(ann, 804, {{"skin", "2"}, {"appearance", "3"}}), "12");
    EXPECT_EQ(login(ann)["chars"][1]["curskin"], Json(0)) << "a look that he doesn't have";
}

TEST_F(GameServerTest, RoundsThatWaitedForTheServerCount) {
    login(ann);
    auto earned = [&](int rounds) {
        const int64_t before = login(ann)["r"][protocol::record::money].as<int64_t>();
        for (int i = 0; i < rounds; ++i) send(ann, 815, roundOf("50"));
        return login(ann)["r"][protocol::record::money].as<int64_t>() - before;
    };
    EXPECT_EQ(earned(30), 60) << "a new account begins with one";
    server.passTime(3600);
    EXPECT_EQ(earned(30), 5 * 60);
}

TEST_F(GameServerTest, NobodyPaysMoreThanHisButtonSays) {
    login(ann);
    server.set(ann.uid, "money", "100000");
    server.set(ann.uid, "w3", "1");
    server.set(ann.uid, "level", "20");
    struct {
        int code;
        HttpMethod method;
        protocol::Fields fields;
    } const steps[] = {{700, HttpMethod::post, {{"weapon", "3"}, {"q", "3"}}}, {9, HttpMethod::get, {{"paramnum", "0"}}}};
    for (const auto& [code, method, fields] : steps) {
        auto money = [&] { return login(ann)["r"][protocol::record::money].as<int64_t>(); };
        auto buy = [&, fields = fields](const char* step) {
            protocol::Fields all = fields;
            if (step) all.emplace_back("step", step);
            const int64_t before = money();
            send(ann, ann.form(code, all), protocol::newKey(), method);
            return before - money();
        };
        const int64_t first = buy("0");
        EXPECT_GT(first, 0);
        EXPECT_EQ(buy("0"), 0) << "another game has bought this step";
        EXPECT_GT(buy(nullptr), first) << "an older game takes whichever is next";
    }
    const int64_t before = login(ann)["r"][protocol::record::money].as<int64_t>();
    send(ann, 6, {{"itemnum", "1"}, {"itemscount", "2"}, {"price", "59"}});
    EXPECT_EQ(login(ann)["r"][protocol::record::money].as<int64_t>(), before) << "they cost 60";
}

TEST_F(GameServerTest, AnAddressHasAccountsForASchoolAndNotForAll) {
    Allowance newcomers(1.0 / 300, 40);
    auto come = [&] {
        Player player;
        return server.answer({HttpMethod::post, player.loginForm().encoded(), protocol::newKey(), "", &newcomers})
                   .text.size() > 100;
    };
    int pupils = 0;
    for (int i = 0; i < 200; ++i) pupils += come();
    EXPECT_EQ(pupils, 40);
    login(ann);
    EXPECT_GT(server.answer({HttpMethod::post, ann.loginForm().encoded(), protocol::newKey(), "", &newcomers}).text.size(),
              100u)
        << "who has one comes in";
    server.passTime(3600);
    EXPECT_TRUE(come());
}

TEST_F(GameServerTest, WhoeverHasPlayedTheTutorialIsGivenOneCharacter) {
    auto choose = [&](const char* character) { return send(ann, 804, {{"skin", character}, {"appearance", "0"}}); };
    const protocol::Fields tutorial = roundOf("0", protocol::roundCheck(4), "11");
    login(ann);
    EXPECT_EQ(choose("1"), "10") << "not yet";
    send(ann, 815, tutorial);
    EXPECT_EQ(login(ann)["r"][protocol::record::character], Json(-1)) << "the game asks him";
    EXPECT_EQ(choose("3"), "10") << "not for beginners";
    EXPECT_EQ(choose("2"), "12");
    send(ann, 815, tutorial);
    EXPECT_EQ(choose("1"), "12") << "once";
}

TEST_F(GameServerTest, TheServerRollsTheChests) {
    login(ann);
    auto open = [&](const char* item) { return send(ann, 805, {{"cards", "9999;2;3"}, {"box_id", item}, {"g", "5"}}); };
    const std::string content = open("17");
    EXPECT_THAT(content, testing::MatchesRegex("(50|100);0;-1;[0-9]+;[0-9]+"));
    const Json record = login(ann)["r"];
    EXPECT_EQ(record[protocol::record::cards].text().size(), 6u);
    EXPECT_EQ(record[protocol::record::money].as<int>(), 500 + std::stoi(content));
    for (const char* item : {"17", "1", "99"}) EXPECT_EQ(open(item), "0") << "he has no such chest";
}

static constexpr const char* nothing = R"({"paid":[],"more":false})";

TEST_F(GameServerTest, WithoutAPaymentServiceNothingIsPaid) {
    login(ann);
    EXPECT_EQ(send(ann, 1101, {}), "0");
    EXPECT_EQ(send(ann, 1102, {{"product", "300.gold.coins"}}), "0");
    EXPECT_EQ(send(ann, 1103, {}), nothing);
    EXPECT_THROW(server.setTrialPayments(0), std::invalid_argument);
}

TEST_F(GameServerTest, APaymentIsDeliveredOnceHoweverOftenItIsTold) {
    server.openTrialShop();
    login(ann);
    login(bob);
    auto balance = [&](Player& player) { return login(player)["r"][protocol::record::money].as<int>(); };
    auto buy = [&](const char* product) { return send(ann, 1102, {{"product", product}}); };
    const Json store = Json::parse(send(ann, 1101, {}));
    EXPECT_EQ(store["prices"]["300.gold.coins"].text(), "$0.29");

    EXPECT_EQ(buy("300.gold.coins"), "1");
    const std::string told = send(ann, 1103, {});
    EXPECT_EQ(send(ann, 1103, {}), told) << "until the game has shown it";
    EXPECT_EQ(balance(ann), 1100) << "the first package brings twice as many";
    EXPECT_EQ(send(bob, 1103, {}), nothing);
    const std::string order = Json::parse(told)["paid"][0][0].text();
    send(bob, 1104, {{"order", order}});
    EXPECT_EQ(send(ann, 1103, {}), told) << "a stranger can't end it";
    send(ann, 1104, {{"order", order}});
    EXPECT_EQ(send(ann, 1103, {}), nothing);

    EXPECT_EQ(buy("9.pack"), "1");
    EXPECT_EQ(login(ann)["chars"].size(), 2u) << "the login delivers what was paid meanwhile";
    EXPECT_EQ(buy("9.pack"), "2") << "it holds nothing new";
    EXPECT_EQ(buy("11.pack"), "1");
    login(ann);
    EXPECT_THAT(send(ann, ann.form(10, {{"skinnum", "1"}}), protocol::newKey(), HttpMethod::get), StartsWith("1^"))
        << "the look has brought this skin";
    EXPECT_EQ(buy("12.pack"), "1") << "a look with a new headwear";
    EXPECT_EQ(login(ann)["r"][protocol::record::appearances].text().substr(0, 8), "0;1;1;0;");
    EXPECT_EQ(buy("13.pack"), "2") << "the skin of one look with the headwear of the other";
    EXPECT_EQ(buy("1.vip"), "1");
    EXPECT_GT(login(ann)["r"][protocol::record::vipEnd].as<int64_t>(), 1'600'000'000);
    for (const char* product : {"", "1", ".pack", "301.gold.coins", "99.pack", "3.vip"})
        EXPECT_EQ(buy(product), "0") << product;

    server.setTrialPayments(1000);
    EXPECT_EQ(buy("300.gold.coins"), "1");
    EXPECT_EQ(buy("10.pack"), "1");
    EXPECT_EQ(buy("10.pack"), "2") << "it is being paid";
    EXPECT_EQ(balance(ann), 1100) << "it comes late";
    EXPECT_EQ(Json::parse(send(ann, 1103, {}))["more"], Json(true));
    server.setTrialPayments({});
    EXPECT_EQ(buy("300.gold.coins"), "0");
    EXPECT_EQ(balance(ann), 1100);
    EXPECT_EQ(balance(bob), 500);
}

TEST_F(GameServerTest, TheFirstPackageOfCoinsIsDoubledWhateverWasPaidBefore) {
    server.openTrialShop();
    login(ann);
    auto coinsOf = [&](const char* product) {
        const int before = login(ann)["r"][protocol::record::money].as<int>();
        EXPECT_EQ(send(ann, 1102, {{"product", product}}), "1");
        return login(ann)["r"][protocol::record::money].as<int>() - before;
    };
    EXPECT_EQ(coinsOf("9.pack"), 0) << "a character";
    EXPECT_EQ(coinsOf("300.gold.coins"), 600);
    EXPECT_EQ(coinsOf("300.gold.coins"), 300);
}

TEST_F(GameServerTest, CoinsOpenWhatNeedsALevel) {
    login(ann);
    server.set(ann.uid, "money", "4000");
    auto unlock = [&](const char* thing) { return send(ann, 36, {{"itemCode", thing}, {"needLevel", "0"}}); };
    EXPECT_EQ(unlock("w15"), R"(["w15"])");
    EXPECT_EQ(unlock("w15"), "0") << "it is open";
    EXPECT_EQ(login(ann)["unlock"], Json::array("w15"));
    EXPECT_THAT(state(ann), StartsWith("1000 "));
    for (const char* thing : {"", "w", "w99", "w-1", "x1", "m1"}) EXPECT_EQ(unlock(thing), "0") << thing;
    EXPECT_THAT(send(ann, ann.form(27, {{"weaponnum", "15"}, {"tarif", "2"}}), protocol::newKey(), HttpMethod::get),
                StartsWith("0^0^300^"));
}

TEST_F(GameServerTest, OffersCountWhileTheyRun) {
    Json data = Json::parse(ByteView(readFile(TESSORA_BINARIES "/content/server.json")).text());
    data.set("offers", Json::parse(R"([{"type": 1, "expire": "2099-01-01", "params": "w3,i1=0.7"},
                                       {"type": 1, "expire": "2020-01-01", "params": "i9"}])"));
    const auto file = std::filesystem::temp_directory_path() / ("tessora offers " + protocol::newKey());
    {
        GameServer shop(file, Catalogue(std::move(data)));
        auto buy = [&](const char* item) {
            return shop
                .answer({HttpMethod::post, ann.form(6, {{"itemnum", item}, {"itemscount", "1"}}).encoded(),
                         protocol::newKey(), ann.token})
                .text;
        };
        ann.readLogin(shop.answer({HttpMethod::post, ann.loginForm().encoded(), protocol::newKey(), ann.token}).text);
        EXPECT_THAT(buy("1"), StartsWith("0^0^479^"));    // 30 coins, times 0.7
        EXPECT_THAT(buy("9"), StartsWith("0^0^449^"));
    }
    for (const char* rest : {"", "-wal", "-shm"}) std::filesystem::remove(file.string() + rest);
}

TEST_F(GameServerTest, OtherPriceListsCanAskForLevelsLackRaritiesAndGiveRentedThings) {
    Json data = Json::parse(ByteView(readFile(TESSORA_BINARIES "/content/server.json")).text());
    data.set("newAccount", Json::parse(R"({"money": 9000, "glory": 0, "experience": 0, "things": ["i1;1"], "slots": []})"));
    data.set("loginBonus", Json::parse(R"(["$;1", "$;1", "$;1", "$;1", "$;1"])"));
    data.set("items", Json::parse(R"([{"price": 10, "level": 5, "kind": 1, "case": 0},
                                      {"price": 0, "kind": 3, "case": 13, "needsKey": false, "prizes": ["s1;1"]}])"));
    data.set("special", Json::parse("[[10, 50, 200], [10, 50, 200]]"));
    data.set("specialLevels", Json::array(3, 0));
    data.set("cards", Json::array(0, 1, 1));
    const Catalogue catalogue(data);
    EXPECT_EQ(catalogue.cardOfRarity(2, 0), 1) << "nothing is legendary";

    const auto file = std::filesystem::temp_directory_path() / ("tessora levels " + protocol::newKey());
    {
        GameServer shop(file, catalogue);
        ann.readLogin(shop.answer({HttpMethod::post, ann.loginForm().encoded(), protocol::newKey(), ann.token}).text);
        auto ask = [&](int code, protocol::Fields fields, HttpMethod method = HttpMethod::post) {
            return shop.answer({method, ann.form(code, std::move(fields)).encoded(), protocol::newKey(), ann.token}).text;
        };
        auto buy = [&] { return ask(6, {{"itemnum", "0"}, {"itemscount", "1"}}); };
        EXPECT_THAT(buy(), StartsWith("1^0^9000^")) << "his level is too low";
        EXPECT_EQ(ask(36, {{"itemCode", "i0"}, {"needLevel", "5"}}), R"(["i0"])");
        EXPECT_THAT(buy(), StartsWith("0^0^3990^"));
        EXPECT_EQ(ask(36, {{"itemCode", "s0"}, {"needLevel", "3"}}), R"(["s0"])");
        EXPECT_EQ(ask(910, {{"box_id", "1"}}), R"({"arr":"s1;1"})");
    }
    for (const char* rest : {"", "-wal", "-shm"}) std::filesystem::remove(file.string() + rest);
}

#include "services/gameserver/chests.h"
#include "tests/services/GameServerTest.h"

#include <gmock/gmock.h>

#include <set>

using namespace tess;
using testing::StartsWith;

namespace {

// Card 4 is "040" at its first level; cards 4, 8 and 13 are of one category.
class CardsTest : public GameServerTest {
protected:
    CardsTest() {
        login(ann);
        server.set(ann.uid, "money", "10000");
    }
    std::string ask(int code, const char* field, const char* wish) { return send(ann, code, {{field, wish}}); }
    void give(const char* thing, int count) { server.set(ann.uid, thing, std::to_string(count)); }
    std::string cards() { return login(ann)["r"][protocol::record::cards].text(); }
    int money() { return login(ann)["r"][protocol::record::money].as<int>(); }
    std::string worn(size_t character = 0) { return login(ann)["chars"][character]["slots"].text(); }
};

}

TEST_F(CardsTest, ACardIsWornInAnOpenPlaceAndComesBack) {
    give("m20", 2), give("m25", 1), give("m40", 1);
    EXPECT_EQ(ask(808, "replace", R"([0,1,"040",null])"), R"([0,1,"040"])");
    EXPECT_EQ(worn(), "***040******");
    EXPECT_EQ(ask(808, "replace", R"([0,2,"050",null])"), "0") << "his level opens one place";
    give("l0", 4);
    EXPECT_EQ(ask(808, "replace", R"([0,2,"080",null])"), "0") << "of the same category";
    EXPECT_EQ(ask(808, "replace", R"([0,2,"050",null])"), R"([0,2,"050"])");
    EXPECT_EQ(cards(), "040080");
    EXPECT_EQ(ask(808, "replace", R"([0,1,"080","040"])"), R"([0,1,"080"])");
    EXPECT_EQ(cards(), "040040");
    EXPECT_EQ(ask(808, "replace", R"([0,1,null,"080"])"), "[0,1,null]");
    EXPECT_EQ(worn(), "******050***");
    for (const char* wish : {R"([0,0,"040",null])", R"([0,4,"040",null])", R"([2,1,"040",null])", R"([-1,1,"040",null])",
                             R"([0,1,"060",null])"})
        EXPECT_EQ(ask(808, "replace", wish), "0") << wish;
    for (const char* wish : {"", "{}", "[0]", R"([0,1,"09w",null])", R"([0,1,"zz0",null])", R"(["0",1,"040",null])"})
        EXPECT_EQ(ask(808, "replace", wish), "error") << wish;
    EXPECT_EQ(cards(), "040040080");
}

TEST_F(CardsTest, TwoCardsBecomeABetterOneAtTheServersPrice) {
    give("m35", 4);
    EXPECT_EQ(ask(807, "merge", R"([["070","070"],"071",1,-1,-1])"), R"([["070","070"],"071",500,-1,-1])");
    EXPECT_EQ(ask(807, "merge", R"([["071","070"],"072",1,-1,-1])"), R"([["071","070"],"072",1000,-1,-1])");
    EXPECT_EQ(cards(), "070072");
    EXPECT_EQ(money(), 8500);
    ask(808, "replace", R"([0,1,"072",null])");
    EXPECT_EQ(ask(807, "merge", R"([["070"],"073",0,0,1])"), R"([["070"],"073",2500,0,1])");
    EXPECT_EQ(worn(), "***073******");
    EXPECT_EQ(ask(807, "merge", R"([["070"],"074",0,0,1])"), "0") << "he has no more of it";
    give("m35", 1), give("money", 4999);
    EXPECT_EQ(ask(807, "merge", R"([["070"],"074",0,0,1])"), "0") << "he can't pay";
    EXPECT_EQ(ask(807, "merge", R"([["070"],"070",0,0,1])"), "0");
    EXPECT_EQ(cards(), "070");
}

TEST_F(CardsTest, CardsAreSoldAndMadeNew) {
    give("m20", 5), give("m57", 1), give("m84", 1);
    EXPECT_EQ(ask(807, "sell", R"(["040",3,999999])"), R"(["040",3,300])");
    EXPECT_EQ(ask(807, "sell", R"(["0w2",1,0])"), R"(["0w2",1,800])") << "rare, third level";
    EXPECT_EQ(ask(807, "sell", R"(["0u4",1,0])"), R"(["0u4",1,4800])") << "legendary, top level";
    EXPECT_EQ(money(), 15900);
    for (const char* wish : {R"(["040",3,0])", R"(["040",0,0])", R"(["040",-1,0])", R"([null,1,0])"})
        EXPECT_EQ(ask(807, "sell", wish), "0") << wish;

    EXPECT_EQ(ask(806, "craft", R"([[0,0,100,0],["040","040","040"],17])"), "0") << "he has two";
    give("m25", 1);
    EXPECT_THAT(ask(806, "craft", R"([[0,0,100,0],["040","050","040"],17])"),
                StartsWith(R"([[70,30,0,0],["040","050","040"],)"));
    EXPECT_EQ(cards().size(), 3u);
    EXPECT_EQ(ask(806, "craft", R"([[],["040"],17])"), "0");
}

TEST_F(CardsTest, TheGloryTrackPaysEachStepOnce) {
    auto take = [&](int step) {
        return send(ann, 805, {{"cards", "999999"}, {"box_id", "-1"}, {"g", std::to_string(step)}});
    };
    give("glory", 15);
    EXPECT_EQ(take(10), "0") << "one after the other";
    EXPECT_THAT(take(5), testing::MatchesRegex("(50|100);0;-1;[0-9]+;[0-9]+"));
    EXPECT_EQ(take(5), "0");
    EXPECT_EQ(take(10), "0;0;1");
    const int before = money();
    EXPECT_EQ(take(15), "100");
    EXPECT_EQ(money(), before + 100);
    EXPECT_EQ(take(20), "0") << "his glory doesn't reach it";
    EXPECT_EQ(login(ann)["r"][protocol::record::gloryOpened].as<int>(), 15);

    give("k1", 0);
    EXPECT_EQ(take(20), "0;0;1") << "a character that is missing comes first";
    give("glory", 500), give("gloryOpened", 190), give("k2", 1);
    EXPECT_EQ(take(300), "0;0;3") << "the character before it is his already";
}

TEST_F(CardsTest, CasesGiveWhatTheyHoldForTheirKeys) {
    auto open = [&](int item) { return send(ann, 910, {{"box_id", std::to_string(item)}}); };
    EXPECT_EQ(open(16), "0") << "he has none";
    give("i16", 5);
    EXPECT_EQ(open(16), "0") << "it takes a key";
    give("i24", 5), give("w20", 0);
    std::set<std::string> found;
    int doubles = 0;
    for (int i = 0; i < 5; ++i) {
        const Json answer = Json::parse(open(16));
        const bool isNew = found.insert(answer["arr"].text()).second;
        EXPECT_EQ(answer.has("box"), !isNew);
        doubles += !isNew;
    }
    for (const std::string& weapon : found) EXPECT_THAT(weapon, testing::AnyOf("w14;1", "w16;1", "w20;1"));
    const std::vector<std::string> items = [&] {
        std::vector<std::string> pieces;
        std::istringstream list(login(ann)["r"][protocol::record::items].text());
        for (std::string piece; std::getline(list, piece, ';');) pieces.push_back(piece);
        return pieces;
    }();
    EXPECT_EQ(items[16] + items[24] + items[14], "00" + std::to_string(doubles));
    for (int item : {17, 24, 1, 99, -1}) EXPECT_EQ(open(item), "0") << item;
}

TEST_F(CardsTest, EachDayHasItsBonusOnce) {
    EXPECT_EQ(login(ann)["d"].as<int>(), 0) << "not on the first day";
    for (int day : {1, 2, 3, 4, 5, 1}) {
        give("bonusDay", 0);
        const Form form = ann.loginForm();
        const std::string key = protocol::newKey();
        for (int again = 0; again < 2; ++again) EXPECT_EQ(ann.readLogin(send(ann, form, key))["d"].as<int>(), day);
        EXPECT_EQ(login(ann)["d"].as<int>(), day) << "until the game has asked for it";
        const bool isForgotten = day == 4;
        if (isForgotten) continue;
        for (const char* answer : {"1", "0"}) EXPECT_EQ(send(ann, 6, {{"bonus", std::to_string(day)}}), answer);
        EXPECT_EQ(login(ann)["d"].as<int>(), 0);
    }
    EXPECT_THAT(state(ann), testing::MatchesRegex("10100 7;.*;4;1;0;0;0;0;0;0;0"))
        << "the forgotten one came on the next day";
}

TEST_F(CardsTest, ClothesStayOn) {
    auto get = [&](int code, const protocol::Fields& fields) {
        return send(ann, ann.form(code, fields), protocol::newKey(), HttpMethod::get);
    };
    auto worn = [&] { return login(ann)["chars"][0]["worn"].text(); };
    give("d8", 1), give("d12", 1), give("b1", 1);
    get(31, {{"character", "0"}, {"clothes", "3;8;9;-1;-1;12;-1"}});
    EXPECT_EQ(worn(), "-1;8;-1;-1;-1;12;-1") << "but not what he doesn't have";
    get(26, {{"skinnum", "1"}});
    get(31, {{"character", "0"}, {"clothes", "8"}});
    EXPECT_EQ(worn(), "1;-1;-1;-1;-1;-1;-1");
    send(ann, 804, {{"skin", "0"}, {"appearance", "0"}});
    EXPECT_EQ(worn(), "-1;-1;-1;-1;-1;-1;-1") << "a look has its own skin";
}

// All tables of the shop, each rolled so often that a wrong share would show.
TEST(Chests, FallAsTheirTablesSay) {
    constexpr int rolls = 100'000;
    const Catalogue catalogue = Catalogue::ofFile(TESSORA_BINARIES "/content/server.json");
    int chests = 0;
    for (const Json& item : catalogue["items"].items()) {
        const Json* chest = item.find("chest");
        if (!chest) continue;
        ++chests;
        std::map<int64_t, int> characters, amounts;
        std::vector<int> rarities(4);
        int filled = 0;
        for (int i = 0; i < rolls; ++i) {
            const ChestContent content = rollChest(catalogue, *chest, [](int64_t) { return false; });
            ++characters[content.character];
            if (content.character >= 0) continue;
            ++filled;
            ++amounts[content.money];
            for (int64_t card : content.cards) ++rarities[catalogue["cards"][static_cast<size_t>(card)].as<size_t>()];
        }
        auto near = [](double count, double of, double share) { EXPECT_NEAR(count / of, share, 0.01); };
        for (const Json& one : (*chest)["characters"])
            near(characters[one[0].as<int64_t>()], rolls, one[1].as<double>() / 100);
        for (const Json& money : (*chest)["money"])
            near(amounts[money.as<int64_t>()], filled, 1.0 / static_cast<double>((*chest)["money"].size()));
        const double common = (*chest)["odds"][0].as<double>() / 99, rare = (*chest)["odds"][1].as<double>() / 99;
        const double cards = filled * (*chest)["cards"].as<double>();
        near(rarities[0], cards, common), near(rarities[1], cards, rare), near(rarities[2], cards, 1 - common - rare);
        EXPECT_EQ(rarities[3], 0);
    }
    EXPECT_EQ(chests, 6);
}

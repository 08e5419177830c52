#include "engine/base/Json.h"
#include "engine/base/digest.h"
#include "game/catalogue/FastInventar.h"
#include "game/catalogue/PriceValue.h"
#include "game/server/PriceTables.h"
#include "game/server/playerRecord.h"
#include "game/server/signedAnswer.h"
#include "services/gameserver/protocol.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(Wire, ThingsHaveCodes) {
    using enum InventarType;
    for (auto [item, code] : std::initializer_list<std::pair<FastInventar, const char*>>{{{weapons, 5}, "w5"},
                                                                                         {{weaponSkin, 0}, "q0"},
                                                                                         {{character, 3}, "k3"},
                                                                                         {{characterSkin, 12}, "c12"},
                                                                                         {{items, 7}, "i7"},
                                                                                         {{money, 0}, "$0"}}) {
        EXPECT_EQ(item.ToString(), code);
        EXPECT_EQ(FastInventar::Parse(code), item);
    }
    EXPECT_EQ(FastInventar(spec, 5).ToString(), "i5");
    EXPECT_EQ(FastInventar::Parse("12"), FastInventar(items, 12));
    EXPECT_EQ(FastInventar::Parse(""), FastInventar(items, 0));
    EXPECT_EQ(FastInventar::Parse("$500"), FastInventar(money, 0));
    EXPECT_THROW(FastInventar::Parse("w"), std::invalid_argument);

    EXPECT_EQ(PriceValue::Parse("150g").price(), 150);
    EXPECT_TRUE(PriceValue::Parse("150g").isGold());
    EXPECT_FALSE(PriceValue::Parse("150").isGold());
    EXPECT_THROW(PriceValue::Parse(""), std::invalid_argument);
}

TEST(Wire, TheQuickInventoryIsTwoBytesASlot) {
    List<FastInventar> slots(11);
    EXPECT_EQ(fromBase64(writeQuickInventory(slots)), [] {
        Bytes empty;
        for (int i = 0; i < 11; ++i) empty.insert(empty.end(), {255, 0});
        return empty;
    }());
    slots[0] = {InventarType::weapons, 8};
    slots[10] = {InventarType::items, 255};
    EXPECT_EQ(readQuickInventory(writeQuickInventory(slots)), slots);
    slots[1] = {InventarType::items, 256};
    EXPECT_THROW(writeQuickInventory(slots), std::invalid_argument);
}

TEST(Wire, OnlyTheServersAnswersAreRead) {
    const std::string key = md5(std::string(62, 'x'));
    const std::string text = "0^0^500^0^0;3;0^b19c071869ec84395315ce8a07720822^1600000000";
    auto answer = readSignedAnswer(text, 7, key);
    ASSERT_TRUE(answer);
    EXPECT_FALSE(answer->isRefused());
    EXPECT_EQ(answer->money(), 500);
    EXPECT_EQ(answer->list(4), (List<int64_t>{0, 3, 0}));
    EXPECT_EQ(answer->list(5), List<int64_t>());
    EXPECT_EQ(answer->time, 1600000000);

    EXPECT_FALSE(readSignedAnswer(text, 8, key));
    for (const char* broken : {"", "0^0^5^", "0^0^501^0^0;3;0^b19c071869ec84395315ce8a07720822^1600000000",
                               "0^0^500^0^0;3;0^b19c071869ec84395315ce8a07720822^1600000001"})
        EXPECT_FALSE(readSignedAnswer(broken, 7, key)) << broken;
}

namespace {

std::vector<Json> smallPriceList() {
    std::string steps = "h";
    for (int i = 0; i < 8; ++i) steps += ":0;100;0;0;1" + std::to_string(i);
    std::vector<Json> list(20, "0");
    for (size_t row = 6; row <= 11; ++row) list[row] = "1.5;100;20";
    list[13] = steps + "*" + steps + "*" + steps + "*" + steps + "*" + steps;
    list[14] = "100;0;101;102;0";
    list[15] = 1;
    list[16] = "1:2;3:4;5:6";
    list[17] = "10:0;50:0;150:7";
    for (const char* entry : {"0;120;0", "0;120;45", "", "0;300;0;0;0;0;0", "0;300", "0;10;50;200",
                              "0;50;0;0;health=5;qwe=0.5", "h:1=0=10=0=5;h:2=0=20=0=6:3=0=30=0=7", "0;70*0;80;0;0;speed=2",
                              "h:100g:200\r\nh: 300 ;h:1", "90;91", "0;3;2;1;1"})
        list.push_back(entry);
    return list;
}

}

TEST(Wire, PricesGoByTheirPlace) {
    PriceTables prices;
    prices.readPrices(smallPriceList());
    EXPECT_EQ(prices.inventarItemPrice1[0].price(), 120);
    EXPECT_FALSE(prices.inventarItemPrice1[0].isGold());
    EXPECT_EQ(prices.inventarItemPrice1[1].price(), 45);
    EXPECT_TRUE(prices.inventarItemPrice1[1].isGold());
    EXPECT_EQ(prices.weaponsPrice1[0], 300);
    EXPECT_EQ(prices.weaponsPrice1[1], 0) << "too short";
    EXPECT_EQ(prices.specItemsPrice1[0], (List<int>{10, 50, 200}));
    EXPECT_EQ(prices.clothesPrice[0], 50);
    EXPECT_EQ(prices.clothesBonus[0][0], 5);
    EXPECT_EQ(prices.clothesBonus[0][4], 0.5f);
    EXPECT_EQ(prices.clothesBonus[0][14], 0.5f) << "a code counts at each of its places";
    EXPECT_EQ(prices.skinBonus[1][2], 2);
    EXPECT_EQ(prices.bulletsPrice[1][1], (List<int>{3, 0, 30, 0, 7}));
    EXPECT_EQ(prices.skinPrice[1], 80);
    EXPECT_EQ(prices.upgradePrice[0][0][0].price(), 100);
    EXPECT_TRUE(prices.upgradePrice[0][0][0].isGold());
    EXPECT_EQ(prices.upgradePrice[0][1][0].price(), 300);
    EXPECT_EQ(prices.upgradePrice[1][0][0].price(), 1);
    EXPECT_EQ(prices.weaponsSkinPrice1[1], 91);
    EXPECT_EQ(prices.charParamsPrice[4][7][4], 17);
    EXPECT_EQ(prices.exchangeSpec[5], (List<float>{1.5f, 100, 20, 120}));
    EXPECT_EQ(prices.vipPrice[2], (List<int>{150, 7}));
    EXPECT_EQ(prices.bonusesPrice[2], (List<int>{5, 6}));
    EXPECT_EQ(prices.playerBaseJump, 102);
    EXPECT_TRUE(prices.countsPurchases);

    // One that claims more than there is, or than the tables hold, changes nothing.
    for (const char* counts : {"0;3;2;1;9", "0;3", "0;161;0;0;0"}) {
        std::vector<Json> broken = smallPriceList();
        broken[20] = "0;999;0";
        broken.back() = counts;
        EXPECT_ANY_THROW(prices.readPrices(broken)) << counts;
        EXPECT_EQ(prices.inventarItemPrice1[0].price(), 120);
    }
}

TEST(Wire, ThePlayersRecordTellsTimesByTheServersClock) {
    std::vector<Json> record(29, "");
    using namespace protocol::record;
    record[name] = "Ann";
    record[items] = "2;3";
    record[money] = "500";
    record[cards] = "012"
                    "0q9"
                    "xx";
    record[vipEnd] = 1600000100;
    record[contest] = "1600000000";
    record[registered] = 1500000000;
    record[variant] = 1;
    PlayerAccount account;
    PlayerGoods goods;
    readPlayerRecord(record, {1600000000, 40.5}, account, goods);
    EXPECT_EQ(account.playerName, "Ann");
    EXPECT_EQ(account.vipEnd, 140.5f);
    EXPECT_EQ(account.moderLastContest, 40);
    EXPECT_EQ(goods.inventarItems[1], 3);
    EXPECT_EQ(goods.cards, (List<CardProgress>{{1, 2}, {10, 4}})) << "levels end at 4, and what is left over is no card";
    EXPECT_EQ(account.playerMoney, 500);

    record[vipEnd] = 1;
    readPlayerRecord(record, {1600000000, 40.5}, account, goods);
    EXPECT_GT(account.vipEnd, 9e11f);
    record[registered] = "never";
    EXPECT_ANY_THROW(readPlayerRecord(record, {}, account, goods));
    EXPECT_ANY_THROW(readPlayerRecord(Json::array(1, 2), {}, account, goods));
}

#include "game/server/purchases.h"

#include "engine/base/Json.h"
#include "game/server/PlayerProfile.h"
#include "game/server/signedAnswer.h"

#include <gtest/gtest.h>

#include <functional>

using namespace tess;

namespace {

constexpr int64_t then = 1'600'000'000;

SignedAnswer answerOf(std::initializer_list<std::string> fields, const char* status = "0") {
    SignedAnswer answer{{status, "0", "90"}, then};
    answer.fields.insert(answer.fields.end(), fields);
    return answer;
}

auto first(auto PlayerGoods::* list) {
    return [list](const PlayerProfile& profile) {
        const auto& all = profile.*list;
        return List<int64_t>(all.begin(), all.begin() + 3);
    };
}

}

TEST(Purchases, AreBookedWithTheNewBalance) {
    const auto now = static_cast<int64_t>(gameTime());
    const std::string later = std::to_string(then + 100);
    const List<int64_t> ends{now - then, now + 10'000'000, now + 100};    // never owned, for good, for 100 seconds
    struct {
        const char* what;
        void (*book)(PlayerProfile&, const SignedAnswer&);
        SignedAnswer answer;
        std::function<List<int64_t>(const PlayerProfile&)> read;
        List<int64_t> booked;
    } const cases[] = {
        {"items", bookItems, answerOf({"0", "3;0;7"}), first(&PlayerProfile::inventarItems), {3, 0, 7}},
        {"special items",
         bookSpecials,
         answerOf({"0", "0;1;" + later}),
         first(&PlayerProfile::inventarSpecItems),
         {static_cast<int>(ends[0]), ends[1], ends[2]}},
        {"weapons", bookWeapons, answerOf({"0", "0;1;" + later}), first(&PlayerProfile::inventarWeapons), ends},
        {"ammunition", bookAmmunition, answerOf({"0", "0;2;1"}), first(&PlayerProfile::ammunitionLevels), {0, 2, 1}},
        {"skins", bookSkins, answerOf({"0", "1;0;1"}), first(&PlayerProfile::playerSkins), {1, 0, 1}},
        {"clothes", bookClothes, answerOf({"0", "0;1;1"}), first(&PlayerProfile::playerIsClothes), {0, 1, 1}},
        {"parameters",
         bookParameters,
         answerOf({"0", "0", "1;2;3;4"}),
         [](const PlayerProfile& profile) {
             return List<int64_t>{profile.playerHealth, profile.playerArmor, profile.playerSpeed, profile.playerDefend};
         },
         {1, 2, 3, 4}},
        {"VIP",
         bookVip,
         answerOf({later}),
         [](const PlayerProfile& profile) { return List<int64_t>{static_cast<int64_t>(profile.vipEnd)}; },
         {now + 100}},
    };
    for (const auto& each : cases) {
        PlayerProfile profile;
        each.book(profile, each.answer);
        EXPECT_EQ(each.read(profile), each.booked) << each.what;
        EXPECT_EQ(profile.playerMoney, 90) << each.what;
    }
}

TEST(Purchases, RefusedItemsChangeNothing) {
    PlayerProfile profile;
    bookItems(profile, answerOf({"0", "9;9"}, "1"));
    EXPECT_EQ(profile.inventarItems[0], 0);
    EXPECT_EQ(profile.playerMoney, 0);
}

TEST(Purchases, PacksBringThingsOfSeveralKinds) {
    PlayerProfile profile;
    bookPack(profile, Json::parse(R"({"t":"1600000000","m":70,"i":[4],"k":[0,1],"c":[0,0,1],"w":[0,1],"q":[0,1]})"));
    EXPECT_EQ(profile.playerMoney, 70);
    EXPECT_EQ(profile.inventarItems[0], 4);
    EXPECT_EQ(profile.playerCharacters[1], 1);
    EXPECT_EQ(profile.hasAppearance[2], 1);
    EXPECT_FALSE(profile.hasWeapon(0));
    EXPECT_TRUE(profile.hasWeapon(1));
    EXPECT_EQ(profile.weaponsSkin[1], 1);

    EXPECT_ANY_THROW(bookPack(profile, Json::parse(R"({"t":1600000000,"m":9,"i":[9],"k":[],"c":[]})")));
    EXPECT_ANY_THROW(bookPack(profile, Json::parse(R"({"m":9,"i":[9],"k":[]})")));
    EXPECT_EQ(profile.playerMoney, 70) << "a broken answer is booked in no part";
    EXPECT_EQ(profile.inventarItems[0], 4);
}

TEST(Purchases, GiftsAreAddedToThingsOfTheirKind) {
    PlayerProfile profile;
    using enum InventarType;
    bookGift(profile, {items, 7}, 0);
    bookGift(profile, {items, 7}, 3);
    EXPECT_EQ(profile.inventarItems[7], 4) << "a gift is at least one";
    bookGift(profile, {weapons, 3}, -1);
    bookGift(profile, {weapons, 3}, 2);
    EXPECT_EQ(profile.inventarWeapons[3], 1) << "a weapon that is owned for good stays so";
    bookGift(profile, {weapons, 4}, 2);
    EXPECT_NEAR(static_cast<double>(profile.inventarWeapons[4]), gameTime() + 2 * 86400, 1);
    bookGift(profile, {characterSkin, 5}, 1);
    EXPECT_EQ(profile.hasAppearance[5], 1);
}

#pragma once

#include "engine/base/List.h"
#include "game/catalogue/PriceValue.h"
#include "game/server/PlayerGoods.h"

#include <string_view>

namespace tess {

class Json;

// Prices and effects of the things that are sold, as the login reply lists them.
struct PriceTables {
    static constexpr int bonusTypes = 16;
    // Names of the bonus types in the price table; "qwe" marks unused ones.
    static constexpr std::string_view BonusTypeCode[] = {"health", "armor", "speed", "defend", "qwe", "qwe", "qwe", "qwe",
                                                         "qwe",    "qwe",   "qew",   "qwe",    "qwe", "qwe", "qwe"};

    List<PriceValue> inventarItemPrice1 = List<PriceValue>(PlayerGoods::itemLimit);
    List<int> weaponsPrice1 = List<int>(PlayerGoods::weaponLimit);
    List<List<int>> specItemsPrice1 = List<List<int>>(PlayerGoods::specLimit, List<int>(3));    // day, week, for good
    // By weapon, quality and step.
    List<List<List<PriceValue>>> upgradePrice =
        List<List<List<PriceValue>>>(PlayerGoods::weaponLimit, List<List<PriceValue>>(25, List<PriceValue>(8)));
    List<int> weaponsSkinPrice1 = List<int>(PlayerGoods::weaponSkinLimit);
    List<int> skinPrice = List<int>(PlayerGoods::characterLimit);
    List<int> clothesPrice = List<int>(PlayerGoods::clothesLimit);
    List<List<float>> clothesBonus = List<List<float>>(PlayerGoods::clothesLimit, List<float>(bonusTypes));
    List<List<float>> skinBonus = List<List<float>>(PlayerGoods::characterLimit, List<float>(bonusTypes));
    // By parameter and step; the values are level, price, price in coins, free, value.
    List<List<List<float>>> charParamsPrice = List<List<List<float>>>(5, List<List<float>>(8, List<float>(5)));
    // By kind of ammunition and step; each has five values.
    List<List<List<int>>> bulletsPrice = List<List<List<int>>>(12, List<List<int>>(3, List<int>(5)));
    List<List<int>> bonusesPrice;
    List<List<int>> vipPrice = List<List<int>>(3, List<int>(2));
    int vipBonus = 0;
    List<List<float>> exchangeSpec = List<List<float>>(6, List<float>(4));    // the bank: price, amount, bonus, sum
    float newLevelBonus = 0;
    int specToMoney = 0;
    int playerBaseHealth = 0, playerBaseArmor = 0, playerBaseSpeed = 0, playerBaseJump = 0, playerBaseDefend = 0;
    bool countsPurchases = false;    // purchases are counted in the statistics

    // Reads "price" of the login reply, a list of texts whose order tells their meaning. Throws and changes nothing when a
    // text is missing or malformed, or the tables are too small.
    void readPrices(const Json& list);
};

}

#pragma once

#include "engine/base/List.h"
#include "game/catalogue/PriceValue.h"
#include "game/server/PlayerGoods.h"

#include <string_view>

namespace tess {

class Json;

// What things cost and what they bring, as the server says at the login.
struct PriceTables {
    static constexpr int bonusTypes = 16;
    // What clothes and skins can add to; a code stands for each place that it has here.
    static constexpr std::string_view BonusTypeCode[] = {"health", "armor", "speed", "defend", "qwe", "qwe", "qwe", "qwe",
                                                         "qwe",    "qwe",   "qew",   "qwe",    "qwe", "qwe", "qwe"};

    List<PriceValue> inventarItemPrice1 = List<PriceValue>(PlayerGoods::itemLimit);
    List<int> weaponsPrice1 = List<int>(PlayerGoods::weaponLimit);
    List<List<int>> specItemsPrice1 = List<List<int>>(PlayerGoods::specLimit, List<int>(3));    // a day, a week, for good
    // By weapon, what is improved, and step.
    List<List<List<PriceValue>>> upgradePrice =
        List<List<List<PriceValue>>>(PlayerGoods::weaponLimit, List<List<PriceValue>>(25, List<PriceValue>(8)));
    List<int> weaponsSkinPrice1 = List<int>(PlayerGoods::weaponSkinLimit);
    List<int> skinPrice = List<int>(PlayerGoods::characterLimit);
    List<int> clothesPrice = List<int>(PlayerGoods::clothesLimit);
    List<List<float>> clothesBonus = List<List<float>>(PlayerGoods::clothesLimit, List<float>(bonusTypes));
    List<List<float>> skinBonus = List<List<float>>(PlayerGoods::characterLimit, List<float>(bonusTypes));
    // By what is raised, step, and: level, price, price in coins, free, value.
    List<List<List<float>>> charParamsPrice = List<List<List<float>>>(5, List<List<float>>(8, List<float>(5)));
    // By ammunition, step, and five values.
    List<List<List<int>>> bulletsPrice = List<List<List<int>>>(12, List<List<int>>(3, List<int>(5)));
    List<List<int>> bonusesPrice;
    List<List<int>> vipPrice = List<List<int>>(3, List<int>(2));
    int vipBonus = 0;
    List<List<float>> exchangeSpec = List<List<float>>(6, List<float>(4));    // the bank: price, amount, bonus, sum
    float newLevelBonus = 0;
    int specToMoney = 0;
    int playerBaseHealth = 0, playerBaseArmor = 0, playerBaseSpeed = 0, playerBaseJump = 0, playerBaseDefend = 0;
    bool countsPurchases = false;    // for the statistics

    // "price" of the login reply: texts whose meaning goes by their place. Throws when one is missing, malformed, or more
    // than the tables hold; then nothing has changed.
    void readPrices(const Json& list);
};

}

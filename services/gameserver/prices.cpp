#include "services/gameserver/prices.h"

namespace tess {

namespace {

std::string repeated(const std::string& text, int times, const char* between) {
    std::string result = text;
    for (int i = 1; i < times; ++i) result += between + text;
    return result;
}

}

// Places 0 to 19 have fixed meanings. Then come the entries of items, weapons, special items and clothes, whose counts
// stand at the end, and one each for ammunition, skins, weapon upgrades and weapon skins.
Json priceList() {
    std::vector<Json> list(20, "0");
    for (size_t bankRow = 6; bankRow <= 11; ++bankRow) list[bankRow] = "1;100;0";    // price; amount; bonus
    const std::string eightSteps = "h:" + repeated("0;100;0;0;10", 8, ":");
    list[13] = repeated(eightSteps, 5, "*");    // of the player's parameters
    list[14] = "100;0;100;100;0";               // health, armour, speed, jump, defence
    list[16] = "0:0";
    list[17] = "10:0;50:0;150:0";    // VIP for a day, a week, a month
    for (int price : itemPrices) list.push_back("0;" + std::to_string(price) + ";0");
    for (const char* entry : {"h:1=0=10=0=5", "0;70", "h:100:200", "90"}) list.push_back(entry);
    list.push_back("0;" + std::to_string(itemPrices.size()) + ";0;0;0");
    return list;
}

}

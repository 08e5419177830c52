#pragma once

#include "engine/base/Json.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace tess {

// The kinds of goods. Each thing has a number within its kind. Accounts store these letters. Packs and prizes use the game's
// own codes, which are the same for the kinds that they name.
enum class Goods : char {
    items = 'i',      // how many
    weapons = 'w',    // end of the rent; 1 is for ever
    weaponSkins = 'q',
    characters = 'k',
    looks = 'c',      // of characters
    special = 's',    // end of the rent
    clothes = 'd',
    skins = 'b',          // of characters
    parameters = 'p',     // steps of health, armour, speed and defence
    ammunition = 'a',     // steps by kind
    upgrades = 'u',       // steps; weapon × 4 + what is improved
    cards = 'm',          // how many; card × 5 + level
    wornCards = 'x',      // character × 4 + place: card × 5 + level, counted from 1
    wornClothes = 'h',    // character × 7 + place, counted from 1; the first place is for a skin
    experience = 'e',     // of each character
    levels = 'l',
    chosenLooks = 'o',     // of each character
    chosenPaints = 'v',    // the skin that each weapon wears, counted from 1
    openWeapons = 'W',     // weapons that may be bought before their level
    openItems = 'I',
    openSpecial = 'S',
    openMissions = 'M',    // missions that may be played before the previous one is won
    missionScores = 'g'    // by mission; 0 until it is won
};

// Prices, odds and rules, as the content builder has written them from the game's own catalogues.
class Catalogue {
public:
    explicit Catalogue(Json data);
    static Catalogue ofFile(const std::filesystem::path& file);

    size_t count(Goods kind) const;    // the numbers of a kind end below it
    bool knows(char letter) const { return counts_.contains(static_cast<Goods>(letter)); }
    bool has(Goods kind, int64_t number) const { return number >= 0 && static_cast<size_t>(number) < count(kind); }
    // Prices in coins. A thing with the price 0 isn't for sale. Unknown things have that price.
    int64_t price(Goods kind, int64_t number) const;
    int64_t rent(int64_t special, int64_t tariff) const;    // for a day, a week, for good
    int64_t ammunitionPrice(int64_t kind, int64_t step) const;
    int64_t parameterPrice(int64_t step) const;
    int64_t parameterLevel(int64_t step) const;    // the account's level from which the step is for sale
    int64_t weaponLevel(int64_t weapon) const;     // likewise, but counted from 1
    // The price of buying a thing before its level, or of playing a mission early. 0 for things that are open anyway.
    int64_t unlockPrice(Goods kind, int64_t number) const;
    int64_t mergePrice(int64_t cardLevel) const;
    int64_t vipPrice(int64_t tariff) const;
    static constexpr int upgradeKinds = 4;    // damage, accuracy, delay, clip
    int64_t upgradePrice(int64_t weapon, int64_t kind, int64_t step) const;

    // The things named by the offers of a kind that run at that time. "w3=0.7" lowers a price, "b1" doubles a package of coins.
    enum class Offer { none, discount, bank, drop };
    std::vector<std::string> offered(Offer kind, int64_t time) const;

    int levelOf(int64_t experience) const;                 // of an account
    int64_t experienceOf(int64_t characterLevel) const;    // the least experience for that level
    int64_t characterOfSkin(int64_t skin) const;
    int cardOfRarity(int rarity, double drawn) const;    // drawn: 0 to 1

    const Json& operator[](std::string_view name) const { return data_[name]; }
    const Json& priceList() const { return priceList_; }    // "price" of the login reply

private:
    size_t highestMission() const;
    Json makePriceList() const;
    const Json data_;
    std::map<Goods, size_t> counts_;
    Json priceList_;
};

}

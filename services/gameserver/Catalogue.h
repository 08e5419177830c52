#pragma once

#include "engine/base/Json.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace tess {

// The kinds of goods; each thing has a number within its kind. Accounts store these letters. Packs and prizes use the game's
// own codes, which have the same letters for the same kinds.
enum class Goods : char {
    items = 'i',      // number of pieces
    weapons = 'w',    // end of the rent; 1: for good
    weaponSkins = 'q',
    characters = 'k',
    looks = 'c',      // appearances of characters
    special = 's',    // end of the rent
    clothes = 'd',
    skins = 'b',          // skins of characters
    parameters = 'p',     // steps of health, armour, speed and defence
    ammunition = 'a',     // steps, by kind of ammunition
    upgrades = 'u',       // steps; the number is weapon × 4 + quality
    cards = 'm',          // number of pieces; the number is card × 5 + level
    wornCards = 'x',      // number: character × 4 + slot; value: card × 5 + level + 1
    wornClothes = 'h',    // number: character × 7 + place; value: piece + 1; place 0 is a skin
    experience = 'e',     // by character
    levels = 'l',
    chosenLooks = 'o',     // by character
    chosenPaints = 'v',    // the skin that each weapon wears, + 1
    openWeapons = 'W',     // weapons that may be bought before their level
    openItems = 'I',
    openSpecial = 'S',
    openMissions = 'M',    // missions that may be played before the previous one is won
    missionScores = 'g'    // by mission; 0 until the player has won it
};

// Things that need a level, each with the kind under which an account notes that it has opened one before that level.
inline constexpr std::pair<Goods, Goods> unlockable[] = {
    {Goods::weapons, Goods::openWeapons}, {Goods::items, Goods::openItems}, {Goods::special, Goods::openSpecial}};

// Prices, odds and rules, as the content builder has written them from the game's own catalogues.
class Catalogue {
public:
    explicit Catalogue(Json data);
    static Catalogue ofFile(const std::filesystem::path& file);

    size_t count(Goods kind) const;    // all numbers of the kind are below this one
    bool knows(char letter) const { return counts_.contains(static_cast<Goods>(letter)); }
    bool has(Goods kind, int64_t number) const { return number >= 0 && static_cast<size_t>(number) < count(kind); }
    // Prices in coins. The price 0 means that a thing isn't for sale or doesn't exist.
    int64_t price(Goods kind, int64_t number) const;
    int64_t rent(int64_t special, int64_t tariff) const;    // tariff: a day, a week, for good
    int64_t ammunitionPrice(int64_t kind, int64_t step) const;
    int64_t parameterPrice(int64_t step) const;
    int64_t parameterLevel(int64_t step) const;    // the account's level at which the step can be bought
    // The account's level at which a weapon, an item or a special item can be bought. The first level is 1.
    int64_t neededLevel(Goods kind, int64_t number) const;
    // The price of buying a thing before its level, or of playing a mission early. It is 0 for things that are already open.
    int64_t unlockPrice(Goods kind, int64_t number) const;
    int64_t mergePrice(int64_t cardLevel) const;
    int64_t vipPrice(int64_t tariff) const;
    static constexpr int upgradeKinds = 4;    // damage, accuracy, delay and clip
    int64_t upgradePrice(int64_t weapon, int64_t kind, int64_t step) const;

    // The codes in all current offers of a kind. "w3=0.7" lowers a price, and "b1" doubles a package of coins.
    enum class Offer { none, discount, bank, drop };
    std::vector<std::string> offered(Offer kind, int64_t time) const;

    int levelOf(int64_t experience) const;                 // level of an account
    int64_t experienceOf(int64_t characterLevel) const;    // least experience for this level
    int64_t characterOfSkin(int64_t skin) const;
    // `drawn` lies between 0 and 1. A rarity without cards gives one of the next lower rarity that has some.
    int cardOfRarity(int rarity, double drawn) const;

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

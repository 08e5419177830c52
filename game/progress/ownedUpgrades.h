#pragma once

#include "engine/base/List.h"

#include <array>

namespace tess {

class Json;
struct FastInventar;

// The weapon upgrades, paints and unlocked things that the player owns, as the server lists them. Each Parse() writes them
// to the profile and the weapon catalogue. Malformed values throw.

// Upgrades of damage, accuracy, time between shots, clip and ammunition.
struct WeaponUpgradeData {
    std::array<int, 5> upgradeIndex{};
    std::array<float, 5> upgradeValue{}, nextValue{};    // at the current and at the next level
    std::array<int, 5> upgradeAvail{};                   // number of levels
};

class WeaponUpgrade {
public:
    // In {"5_0": 2}, weapon 5 has damage level 2. Qualities 1 to 3: accuracy, delay, clip. Missing ones are at level 0.
    static void Parse(const Json& levels);
    static void applyAmmunition();    // gives all weapons the starting ammunition that the player has bought
    static WeaponUpgradeData getUpgradeData(int weapon);
    static std::array<float, 5> getUpgradeValue(int weapon, bool isNext = false);    // as players read them: more is better
    static int price(int weapon, int quality);    // of the next level; 0 when there is none
};

class WeaponSkins {
public:
    // In {"w5": "3", "s3": 1}, weapon 5 wears skin 3, and the player owns skin 3.
    static void Parse(const Json& skins);
    static int Count(int weapon);
    static List<int> select(int weapon, bool onlyAwail);    // begins with −1, the weapon's original look
    static int weaponId(int skin);
};

// Conditions that a player must meet before he can buy a weapon.
class WeaponRang {
public:
    static bool needParamsUpgrade(int weapon);    // his level is too low
    static bool needUnlock(int weapon);           // a lesser weapon of the same group needs a higher level than his
};

class ItemUnlock {
public:
    static void Parse(const Json& codes);    // ["w12", "s2", "i3", "m4"]
    static std::string codeOf(const FastInventar& thing);
    static void buy(const std::string& code, int level, int price);    // unlocks a thing before its level or its turn
};

}

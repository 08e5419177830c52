#pragma once

#include "engine/base/List.h"

#include <array>

namespace tess {

class Json;

// What the player has improved, painted and unlocked, as the server tells it. Each goes into the profile and the weapon
// catalogue; malformed values throw.

// Of damage, accuracy, time between shots, clip and ammunition.
struct WeaponUpgradeData {
    std::array<int, 5> upgradeIndex{};
    std::array<float, 5> upgradeValue{}, nextValue{};    // now, and one step further
    std::array<int, 5> upgradeAvail{};    // how many levels there are
};

class WeaponUpgrade {
public:
    // {"5_0": 2}: weapon 5 has damage level 2; behind it come accuracy, delay and clip. What isn't named is at level 0.
    static void Parse(const Json& levels);
    static WeaponUpgradeData getUpgradeData(int weapon);
    static std::array<float, 5> getUpgradeValue(int weapon, bool isNext = false);    // as players read them: more is better
    static int price(int weapon, int quality);    // of the next step; 0 when there is none
};

class WeaponSkins {
public:
    // {"w5": "3", "s3": 1}: weapon 5 wears skin 3, and skin 3 is owned.
    static void Parse(const Json& skins);
    static int Count(int weapon);
    static List<int> select(int weapon, bool onlyAwail);    // first −1, the weapon's own look
    static int weaponId(int skin);
};

// What stands between the player and a weapon that he doesn't own.
class WeaponRang {
public:
    static bool needParamsUpgrade(int weapon);    // a level
    static bool needUnlock(int weapon);           // a lesser weapon of its group that needs a level
};

class ItemUnlock {
public:
    static void Parse(const Json& codes);    // ["w12", "s2", "i3", "m4"]
    static void buy(const std::string& code, int level, int price);    // before its level, or its turn
};

}

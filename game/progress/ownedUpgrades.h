#pragma once

namespace tess {

class Json;

// What the player has improved, painted and unlocked, as the server tells it. Each goes into the profile and the weapon
// catalogue; malformed values throw.

class WeaponUpgrade {
public:
    // {"5_0": 2}: weapon 5 has damage level 2; behind it come accuracy, delay and clip. What isn't named is at level 0.
    static void Parse(const Json& levels);
};

class WeaponSkins {
public:
    // {"w5": "3", "s3": 1}: weapon 5 wears skin 3, and skin 3 is owned.
    static void Parse(const Json& skins);
};

class ItemUnlock {
public:
    static void Parse(const Json& codes);    // ["w12", "s2", "i3", "m4"]
};

}

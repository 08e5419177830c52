#pragma once

#include "engine/base/FieldType.h"

namespace tess {

// Files, requests and answers contain the numbers of all these enumerations, so they never change.

// The kinds of things that a player can own.
enum class InventarType {
    none = -1,
    items = 3,
    weapons = 4,
    weaponSkin = 6,
    spec = 7,    // rented
    character = 8,
    characterSkin = 9,    // an appearance
    money = 10
};
inline EnumNames enumNames(InventarType) {
    return {{"none", -1}, {"items", 3},     {"weapons", 4},       {"weaponSkin", 6},
            {"spec", 7},  {"character", 8}, {"characterSkin", 9}, {"money", 10}};
}

// The kinds of cases; a thing's CaseType tells which cases can contain it.
enum class CaseType {
    none = 0,
    FreeCase = 13,
    ItemCase = 14,
    DressCase = 15,
    WeaponCase = 16,
    WeaponSkinCase1 = 17,
    WeaponSkinCase2 = 18,
    WeaponSkinCase3 = 19
};
inline EnumNames enumNames(CaseType) {
    return {{"none", 0},        {"FreeCase", 13},        {"ItemCase", 14},        {"DressCase", 15},
            {"WeaponCase", 16}, {"WeaponSkinCase1", 17}, {"WeaponSkinCase2", 18}, {"WeaponSkinCase3", 19}};
}

enum class ShopItemType { none = 0, damage = 1, health = 2, cases = 3, keys = 4, artifact = 5 };
inline EnumNames enumNames(ShopItemType) {
    return {{"none", 0}, {"damage", 1}, {"health", 2}, {"cases", 3}, {"keys", 4}, {"artifact", 5}};
}

enum class ArtifactType { None = 0, AddHealth = 1, ImmunityTraps = 2, ImmunitySlowDown = 3, SuperJump = 4 };
inline EnumNames enumNames(ArtifactType) {
    return {{"None", 0}, {"AddHealth", 1}, {"ImmunityTraps", 2}, {"ImmunitySlowDown", 3}, {"SuperJump", 4}};
}

// The places of the body where clothes are worn.
enum class DressGroup { head = 0, hand = 1, shoulder = 3, foot = 5, spine = 7, body = 8, forearm = 9, nimb = 11 };
inline EnumNames enumNames(DressGroup) {
    return {{"head", 0}, {"hand", 1}, {"shoulder", 3}, {"foot", 5}, {"spine", 7}, {"body", 8}, {"forearm", 9}, {"nimb", 11}};
}

enum class characterTypeRarity { Common = 0, Unique = 1, Rare = 2, Mythical = 3, Legendary = 4 };
inline EnumNames enumNames(characterTypeRarity) {
    return {{"Common", 0}, {"Unique", 1}, {"Rare", 2}, {"Mythical", 3}, {"Legendary", 4}};
}

enum class cardsTypeRarity { Common = 0, Rare = 1, Legendary = 2, Unique = 3 };
inline EnumNames enumNames(cardsTypeRarity) { return {{"Common", 0}, {"Rare", 1}, {"Legendary", 2}, {"Unique", 3}}; }

enum class WeaponGroup { melee = 0, pistol = 1, shotgun = 2, assault = 3, machinegun = 4, tactical = 5, special = 6 };
inline EnumNames enumNames(WeaponGroup) {
    return {{"melee", 0}, {"pistol", 1}, {"shotgun", 2}, {"assault", 3}, {"machinegun", 4}, {"tactical", 5}, {"special", 6}};
}

// The kinds of ammunition.
enum class BulletGroup { none = -1, ammo = 0, shells = 1, rockets = 2, rifle = 3, sniper = 4, secret = 5 };
inline EnumNames enumNames(BulletGroup) {
    return {{"none", -1}, {"ammo", 0}, {"shells", 1}, {"rockets", 2}, {"rifle", 3}, {"sniper", 4}, {"secret", 5}};
}

enum class WeaponFlags { none = 0, NonAuto = 1 };    // NonAuto: one shot for each press of the trigger
inline EnumNames enumNames(WeaponFlags) { return {{"none", 0}, {"NonAuto", 1}}; }

}

#pragma once

#include "game/catalogue/ItemDescObj.h"

namespace tess {

class AudioClip;

class CardsParamObj : public CatalogueRecord {
    RECORD(CardsParamObj, CatalogueRecord)

public:
    enum class RestrictionType {
        Zombie = 0,
        People = 1,
        All = 2
    };    // the side that an effect works for; the first two are team numbers
    enum class typeActive {
        Active = 0,    // the player starts the card by its button
        Passive = 1,
        AutoActivation = 2    // the avatar's death starts the card
    };
    // The value of an avatar's configuration that an effect changes.
    enum class TypeBuffs {
        AddHealth,
        AddDamage,
        AddDamageMelee,
        AddAmmo,
        Accuracy,
        Rateoffire,
        RateoffireMelee,
        AddSpeed,
        AddJump,
        AutoHealing,
        UseItem,
        Instantiate,
        JumpTime,
        AoeAttack,
        ChanceInfection,
        BodyProtection,
        HeadProtection,
        GrenadeProtection,
        FallProtection,
        SlowMoSpeed,
        RespawnTime
    };

    struct Effects {
        RestrictionType restrictionType = RestrictionType::All;
        typeActive ActiveType = typeActive::Active;
        TypeBuffs Buff = TypeBuffs::AddHealth;
        Asset<Texture> ico;
        GORef go;                                   // the object that an Instantiate effect creates
        Asset<ItemDescObj> item;                    // the item that a UseItem effect uses
        bool mul = false;                           // the value is a share, shown in percent
        float startVallue = 0, finishVallue = 0;    // values at the first and at the last level
        float startTimer = 0, finishTimer = 0;      // duration in seconds, at the same levels
        float startCooldown = 0, finishCooldown = 0;
        bool audio = false, showBuff = false;
        float showBuffTime = 0;
        static void describe(Describe<Effects>& effect);
    };

    std::string desc;
    int category = 0;    // a player can wear only one card of a category
    TexureRef icon;
    cardsTypeRarity rarityType = cardsTypeRarity::Common;
    int pragres = 0;
    List<Effects> effects;    // the first effect's duration and cooldown are those of the card
    Asset<AudioClip> audio;
    bool blockAtAir = false;    // the card can't be started in the air
};

inline EnumNames enumNames(CardsParamObj::RestrictionType) { return {{"Zombie", 0}, {"People", 1}, {"All", 2}}; }
inline EnumNames enumNames(CardsParamObj::typeActive) { return {{"Active", 0}, {"Passive", 1}, {"AutoActivation", 2}}; }
inline EnumNames enumNames(CardsParamObj::TypeBuffs) {
    return {{"AddHealth", 0},       {"AddDamage", 1},          {"AddDamageMelee", 2},   {"AddAmmo", 3},
            {"Accuracy", 4},        {"Rateoffire", 5},         {"RateoffireMelee", 6},  {"AddSpeed", 7},
            {"AddJump", 8},         {"AutoHealing", 9},        {"UseItem", 10},         {"Instantiate", 11},
            {"JumpTime", 12},       {"AoeAttack", 13},         {"ChanceInfection", 14}, {"BodyProtection", 15},
            {"HeadProtection", 16}, {"GrenadeProtection", 17}, {"FallProtection", 18},  {"SlowMoSpeed", 19},
            {"RespawnTime", 20}};
}

}

#pragma once

#include "engine/audio/AudioClip.h"
#include "game/catalogue/ItemDescObj.h"

namespace tess {

class CardsParamObj : public CatalogueRecord {
    RECORD(CardsParamObj, CatalogueRecord)

public:
    enum class RestrictionType {
        Zombie = 0,
        People = 1,
        All = 2
    };    // for whom an effect works; the first two are team numbers
    enum class typeActive {
        Active = 0,    // its button starts it
        Passive = 1,
        AutoActivation = 2    // death starts it
    };
    // What an effect changes: its place in an avatar's configuration.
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
        GORef go;                                   // what an Instantiate effect leaves behind
        Asset<ItemDescObj> item;                    // what a UseItem effect uses
        bool mul = false;                           // the value is a share, shown in percent
        float startVallue = 0, finishVallue = 0;    // at the first and at the last level
        float startTimer = 0, finishTimer = 0;      // seconds that it lasts
        float startCooldown = 0, finishCooldown = 0;
        bool audio = false, showBuff = false;
        float showBuffTime = 0;
        static void describe(Describe<Effects>& effect);
    };

    std::string desc;
    int category = 0;    // nobody wears two of one category
    TexureRef icon;
    cardsTypeRarity rarityType = cardsTypeRarity::Common;
    int pragres = 0;
    List<Effects> effects;    // the first one's duration and cooldown are those of the card
    Asset<AudioClip> audio;
    bool blockAtAir = false;    // can't be started in the air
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

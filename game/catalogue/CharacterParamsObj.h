#pragma once

#include "game/catalogue/AppearanceDescObj.h"
#include "game/catalogue/CardsParamObj.h"

namespace tess {

// A character that can be played, both as a zombie and as a human.
class CharacterParamsObj : public CatalogueRecord {
    RECORD(CharacterParamsObj, CatalogueRecord)

public:
    enum class KillType { Kill = 0, Infection = 1 };

    std::string desc;
    int order = 0;
    TexureRef icon;
    Vector3 bias{0};
    Color color{1, 1, 1, 1};
    TexureRef iconSkill;
    List<Asset<AppearanceDescObj>> appearanceObj;    // the first comes with the character
    Asset<CardsParamObj> startedCard;
    float chanceInfection = 50;              // percent
    float revivalTime = 30;                  // seconds
    List<float> MaxHPZombie, MaxHPPeople;    // at the first and at the last level
    List<float> speed, jump;                 // [0] as a zombie, [1] as a human
    float slowMoSpeed = 0;                   // speed while hits slow the avatar down
    characterTypeRarity rarety = characterTypeRarity::Common;
    KillType killtype = KillType::Kill;
    int price = 0;
    bool hidden = false;
    CaseType caseType = CaseType::none;
};

inline EnumNames enumNames(CharacterParamsObj::KillType) { return {{"Kill", 0}, {"Infection", 1}}; }

}

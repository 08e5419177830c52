#pragma once

#include "game/catalogue/CharacterParamsObj.h"
#include "game/catalogue/FastInventar.h"
#include "game/catalogue/WSkinDescObj.h"

namespace tess {

// Achievements of a round that bring a bonus.
enum class BonusVariableType {
    kills,
    headshots,
    saves,
    nearFights,
    selfKill,
    explosions,
    grenades,
    winnerTeam,
    firstPlace,
    secondPlace,
    thirdPlace,
    capturedTheFlag,
    missionComplited,
    placedItem,
    transportKilled,
    survivalWave,
    zombieKill,
    zombieExplosion,
    demonKilled,
    cubesPlaced,
    mecanismPlaced
};
EnumNames enumNames(BonusVariableType);

// Everything that players can own, and the colours in which menus show it. A thing's number is its index in its list. A scene
// fills the lists once, and afterwards they are only read.
struct GameCatalogue {
    List<Asset<ItemDescObj>> itemDesc, specItemDesc;    // specItemDesc: items that are rented
    List<Asset<CharacterParamsObj>> characters;
    List<Asset<AppearanceDescObj>> appearance;
    List<Asset<SkinDescObj>> skins;
    List<Asset<Material>> dyes;    // first the dyes of the red and the blue side, then the colours of plain skins
    List<Asset<DressDescObj>> dressItems;
    List<Asset<CardsParamObj>> cardParams;
    List<Asset<WSkinDescObj>> weaponSkins;
    List<Asset<WeaponParamsObj>> weaponParams;

    struct BonusParams {
        std::string name;
        int experience = 0;
        int bonusesCount = 0;
        BonusVariableType bonusVariable = BonusVariableType::kills;
        int needForGetBonus = 1;
        static void describe(Describe<BonusParams>& bonus);
    };
    List<BonusParams> bonusParams;
    List<Color> rarityColorCards, rarityColorChar, restructionColor;
    // The bones to which clothes are attached. An empty name means that no clothes are shown at that place.
    List<std::string> clothesTransforms{"Rig Head",       "Rig R Hand", "Rig L Hand", "Rig R UpperArm",
                                        "Rig L UpperArm", "Rig R Foot", "Rig L Foot", "Rig Spine3",
                                        "Rig Spine3",     "Rig Head",   "",           "Rig Head"};

    void numberRecords();    // tells each record its number

    const WeaponParamsObj* weapon(int number) const;    // null for a number that no weapon has
    bool isGun(const FastInventar& thing) const;        // a weapon that isn't for close quarters
    bool isPaintFor(int skin, int weapon) const;
    int needLevel(FastInventar thing) const;    // of a weapon or an item
};

}

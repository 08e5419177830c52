#include "game/catalogue/GameCatalogue.h"

#include <gtest/gtest.h>

using namespace tess;

TEST(GameCatalogue, NumbersItsRecordsAndAnswersForAnyNumber) {
    GameCatalogue catalogue;
    for (const WeaponGroup group : {WeaponGroup::melee, WeaponGroup::assault}) {
        catalogue.weaponParams.push_back(make<WeaponParamsObj>());
        catalogue.weaponParams.back()->weaponGroup = group;
    }
    catalogue.weaponSkins = {make<WSkinDescObj>()};
    catalogue.weaponSkins[0]->weaponParams = catalogue.weaponParams[1];
    catalogue.numberRecords();

    EXPECT_EQ(catalogue.weapon(1)->id, 1);
    for (int unknown : {-1, 2}) {
        EXPECT_FALSE(catalogue.weapon(unknown));
        EXPECT_FALSE(catalogue.isGun({InventarType::weapons, unknown}));
        EXPECT_FALSE(catalogue.isPaintFor(unknown, 1));
    }
    EXPECT_FALSE(catalogue.isGun({InventarType::weapons, 0}));
    EXPECT_TRUE(catalogue.isGun({InventarType::weapons, 1}));
    EXPECT_FALSE(catalogue.isGun({InventarType::items, 1}));
    EXPECT_TRUE(catalogue.isPaintFor(0, 1));
    EXPECT_FALSE(catalogue.isPaintFor(0, 0));
}

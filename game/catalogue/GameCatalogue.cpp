/*
 * Numbers the records of the catalogue and answers questions about things by number. numberRecords
 * makes each id equal to the index in its list, so it runs after the lists are filled and before
 * isPaintFor, which compares a weapon's id with a number. isGun finds its weapon through weapon(),
 * and both accept numbers out of range. needLevel indexes its list directly and needs a valid
 * number.
 */
#include "game/catalogue/GameCatalogue.h"

#include "engine/graphics/Material.h"

namespace tess {

EnumNames enumNames(BonusVariableType) {
    EnumNames names;
    // Each name gets the list's size before it is added: kills 0, headshots 1, saves 2. The order
    // must therefore match the enumeration, and a name inserted in only one of the two shifts the
    // numbers of those after it.
    for (const char* name : {"kills",
                             "headshots",
                             "saves",
                             "nearFights",
                             "selfKill",
                             "explosions",
                             "grenades",
                             "winnerTeam",
                             "firstPlace",
                             "secondPlace",
                             "thirdPlace",
                             "capturedTheFlag",
                             "missionComplited",
                             "placedItem",
                             "transportKilled",
                             "survivalWave",
                             "zombieKill",
                             "zombieExplosion",
                             "demonKilled",
                             "cubesPlaced",
                             "mecanismPlaced"})
        names.emplace_back(name, static_cast<int>(names.size()));
    return names;
}

void GameCatalogue::BonusParams::describe(Describe<BonusParams>& bonus) {
    bonus.field("name", &BonusParams::name)
        .field("experience", &BonusParams::experience)
        .field("bonusesCount", &BonusParams::bonusesCount)
        .field("bonusVariable", &BonusParams::bonusVariable)
        .field("needForGetBonus", &BonusParams::needForGetBonus);
}

// Each list counts from 0 again, so a number identifies a thing only together with its kind. The
// dyes are left out because they are materials, not records.
void GameCatalogue::numberRecords() {
    const auto number = [](const auto&... catalogues) {
        const auto inOrder = [](const auto& catalogue) {
            for (size_t i = 0; i < catalogue.size(); ++i) catalogue[i]->id = static_cast<int>(i);
        };
        (inOrder(catalogues), ...);
    };
    number(weaponParams, itemDesc, specItemDesc, dressItems, skins, weaponSkins, cardParams, characters, appearance);
}

// With 40 weapons, 0 to 39 give a record, while -1 and 40 give null.
const WeaponParamsObj* GameCatalogue::weapon(int number) const {
    return number >= 0 && static_cast<size_t>(number) < weaponParams.size() ? weaponParams[number].get() : nullptr;
}

// The kind is tested first because Num is an index in a different list for each kind. A weapon
// with an unknown number isn't a gun either.
bool GameCatalogue::isGun(const FastInventar& thing) const {
    const WeaponParamsObj* known = thing.is(InventarType::weapons) ? weapon(thing.Num) : nullptr;
    return known && known->weaponGroup != WeaponGroup::melee;
}

// Only skin is checked against a list; weapon is merely compared, so a number that no weapon has
// gives false.
bool GameCatalogue::isPaintFor(int skin, int weapon) const {
    return skin >= 0 && static_cast<size_t>(skin) < weaponSkins.size() && weaponSkins[skin]->weaponParams->id == weapon;
}

// Any kind other than weapons and items is looked up among the rented items, so callers must not
// pass characters or skins.
int GameCatalogue::needLevel(FastInventar thing) const {
    if (thing.is(InventarType::weapons)) return weaponParams[thing.Num]->needLevel;
    return (thing.is(InventarType::items) ? itemDesc : specItemDesc)[thing.Num]->needLevel;
}

}

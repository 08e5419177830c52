#include "game/ui/pictures.h"

#include "engine/base/format.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/progress/ownedUpgrades.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

#include <cmath>

namespace tess {

namespace {

template<class Record>
Name nameIn(const List<Asset<Record>>& catalogue, int number) {
    bool known = number >= 0 && static_cast<size_t>(number) < catalogue.size();
    return known ? Name(catalogue[number]->name()) : Name();
}

std::string nameOfLook(int number) {
    if (!Tess::IS || number < 0 || static_cast<size_t>(number) >= Tess::IS->appearance.size()) return {};
    const AppearanceDescObj& look = *Tess::IS->appearance[static_cast<size_t>(number)];
    const std::string& name = Localize::lookName[static_cast<size_t>(number)];
    return look.dress ? name + ", " + Localize::clothesName[static_cast<size_t>(look.dress->id)] : name;
}

// Lists the weapon's qualities, one in each line.
std::string valuesOf(int weapon) {
    const std::array<float, 5> values = WeaponUpgrade::getUpgradeValue(weapon);
    std::string text;
    auto add = [&](const char* quality, float value) {
        text += (text.empty() ? "" : "\n") + Localize::T(quality) + ": " + shortest(std::nearbyint(value * 10) / 10);
    };
    add("Damage", std::nearbyint(values[0]));
    if (Tess::IS->weaponParams[static_cast<size_t>(weapon)]->UsingBullets > 0) {
        add("Accuracy", std::nearbyint(values[1]));
        add("Clip", values[3]);
    }
    add("Rate of fire", values[2]);
    return text;
}

const TextRow* namesOf(InventarType kind) {
    switch (kind) {
    case InventarType::items: return &Localize::gameItemsNames;
    case InventarType::weapons: return &Localize::weaponNames;
    case InventarType::weaponSkin: return &Localize::weaponSkinNames;
    case InventarType::spec: return &Localize::specItemsName;
    case InventarType::character: return &Localize::characterName;
    default: return nullptr;
    }
}

}

Name pictureOf(const FastInventar& thing) {
    if (!Tess::IS) return {};
    switch (static_cast<InventarType>(thing.Type)) {
    case InventarType::weapons: return nameIn(Tess::IS->weaponParams, thing.Num);
    case InventarType::items: return nameIn(Tess::IS->itemDesc, thing.Num);
    case InventarType::spec: return nameIn(Tess::IS->specItemDesc, thing.Num);
    case InventarType::weaponSkin: return nameIn(Tess::IS->weaponSkins, thing.Num);
    case InventarType::character: return nameIn(Tess::IS->characters, thing.Num);
    case InventarType::characterSkin: return nameIn(Tess::IS->appearance, thing.Num);
    case InventarType::money: return "coins_3";
    default: return {};
    }
}

Name coloredPictureOf(const FastInventar& thing) {
    const bool isKnown =
        Tess::GPS && thing.is(InventarType::weapons) && thing.Num >= 0 && thing.Num < PlayerGoods::weaponLimit;
    const int skin = isKnown ? Tess::GPS->weaponsCurrentSkin[static_cast<size_t>(thing.Num)] : -1;
    const Name painted = pictureOf({InventarType::weaponSkin, skin});
    return painted.empty() ? pictureOf(thing) : painted;
}

Name pictureOfCard(int card) { return Tess::IS ? nameIn(Tess::IS->cardParams, card) : Name(); }

std::string nameOf(const FastInventar& thing) {
    if (thing.is(InventarType::characterSkin)) return nameOfLook(thing.Num);
    const TextRow* names = namesOf(static_cast<InventarType>(thing.Type));
    return names && thing.Num >= 0 ? (*names)[static_cast<size_t>(thing.Num)] : "";
}

std::string aboutOf(const FastInventar& thing) {
    if (thing.Num < 0) return {};
    const auto number = static_cast<size_t>(thing.Num);
    switch (static_cast<InventarType>(thing.Type)) {
    case InventarType::items: return Localize::gameItemsDesc[number];
    case InventarType::spec: return Localize::specItemsDesc[number];
    case InventarType::character: return Localize::characterDescription[number];
    case InventarType::weapons: return valuesOf(thing.Num);
    default: return {};
    }
}

}

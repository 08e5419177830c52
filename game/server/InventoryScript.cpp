#include "game/server/InventoryScript.h"

#include "engine/base/Json.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/server/GameParamsScript.h"
#include "game/server/NewThings.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/server/playerRecord.h"
#include "game/server/purchases.h"

namespace tess {

namespace {

Asset<Template> itemTemplate(int item) {
    if (Tess::ASS3 && item >= 0 && static_cast<size_t>(item) < Tess::ASS3->gameItemsGO.size()) {
        if (const Asset<Template>& found = Tess::ASS3->gameItemsGO[item]) return found;
    }
    return Tess::SS->bundles.FindAsset("ItemGO", item);
}

Asset<Template> weaponTemplate(int weapon) {
    if (Tess::ASS6) {
        if (Asset<Template> found = Tess::RM().charWeaponsGO[weapon]) return found;
    }
    return Tess::SS->bundles.FindAsset("WeaponGO", weapon);
}

}

void InventoryScript::describe(Describe<InventoryScript>& inventory) {
    inventory.field("itemDesc", &InventoryScript::itemDesc)
        .field("specItemDesc", &InventoryScript::specItemDesc)
        .field("characters", &InventoryScript::characters)
        .field("appearance", &InventoryScript::appearance)
        .field("skins", &InventoryScript::skins)
        .field("dyes", &InventoryScript::dyes)
        .field("dressItems", &InventoryScript::dressItems)
        .field("cardParams", &InventoryScript::cardParams)
        .field("weaponSkins", &InventoryScript::weaponSkins)
        .field("weaponParams", &InventoryScript::weaponParams)
        .field("bonusParams", &InventoryScript::bonusParams)
        .field("rarityColorCards", &InventoryScript::rarityColorCards)
        .field("rarityColorChar", &InventoryScript::rarityColorChar)
        .field("restructionColor", &InventoryScript::restructionColor)
        .field("clothesTransforms", &InventoryScript::clothesTransforms)
        .field("fastInventar", &InventoryScript::fastInventar)
        .method("onAssetsLoaded", &InventoryScript::onAssetsLoaded)
        .method("BuyItemDone", &InventoryScript::BuyItemDone)
        .method("BuyWeaponDone", &InventoryScript::BuyWeaponDone)
        .method("BuySpecItemDone", &InventoryScript::BuySpecItemDone)
        .method("BuySkinDone", &InventoryScript::BuySkinDone)
        .method("BuyClothesDone", &InventoryScript::BuyClothesDone)
        .method("BuyBulletsDone", &InventoryScript::BuyBulletsDone)
        .method("UpgradeParamDone", &InventoryScript::UpgradeParamDone)
        .method("BuyVIPDone", &InventoryScript::BuyVIPDone)
        .method("PaymentAnswer", &InventoryScript::PaymentAnswer)
        .method("PackAnswer", &InventoryScript::PackAnswer)
        .method("BuyWeaponSkinDone", &InventoryScript::UseWeaponSkinDone)
        .method("UseWeaponSkinDone", &InventoryScript::UseWeaponSkinDone)
        .method("GoldToMoneyDone", &InventoryScript::GoldToMoneyDone);
}

InventoryScript::InventoryScript()
    : QuickInventory(static_cast<const GameCatalogue&>(*this)), gameItemsGO(itemTemplate), charWeaponsGO(weaponTemplate) {}

void InventoryScript::created() {
    Tess::IS = *this;
    world().keep(object());
    numberRecords();
}

void InventoryScript::start() {
    for (const Asset<WeaponParamsObj>& weapon : weaponParams) weapon->setLevels(0, 0, 0, 0);
    onAssetsLoaded(0);
}

void InventoryScript::destroyed() { Tess::release(Tess::IS, *this); }

void InventoryScript::onAssetsLoaded(int) { isReady |= static_cast<bool>(Tess::ASS2); }

const WeaponParamsObj* InventoryScript::findWeapon(int number) { return Tess::IS ? Tess::IS->weapon(number) : nullptr; }

// The quick inventory

int InventoryScript::putToFastInvetar(FastInventar item) {
    const std::optional<int> slot = place(item);
    if (slot) Tess::SS->SaveFastInventory(fastInventar);
    return slot.value_or(0);
}

void InventoryScript::carryNew(const FastInventar& thing) {
    if (!isForBattles(thing) || fastInventar.contains(thing)) return;
    if (placeNew(thing))
        Tess::SS->SaveFastInventory(fastInventar);
    else
        placeless.push_back(thing);
}

bool InventoryScript::resetInventory() { return dropLost(*Tess::GPS); }

void InventoryScript::takeQuickInventory(const Json& saved) {
    const Json* code = saved.kind() == Json::Kind::object ? saved.find("a") : nullptr;
    if (code && !code->isNull()) placeSaved(readQuickInventory(code->text()), *Tess::GPS);
}

int InventoryScript::UseItem(int item) {
    int& count = Tess::GPS->inventarItems[item];
    if (count > 0) {
        --count;
        Tess::SS->UseItem(item);
    }
    if (count < 1) {
        count = 0;
        dropItem(item);
    }
    return 0;
}

// The look of things

int InventoryScript::wearerOf(int skin, int person) const {
    constexpr size_t sides = 2;
    const bool isPlain = skin >= 0 && static_cast<size_t>(skin) < skins.size() && skins[skin]->plain;
    if (!isPlain || dyes.size() <= sides) return wearer::people;
    return wearer::dyed + static_cast<int>(sides + static_cast<unsigned>(person) % (dyes.size() - sides));
}

int InventoryScript::chosenPaint(int weapon) const {
    const int skin = Tess::GPS->weaponsCurrentSkin[static_cast<size_t>(weapon)];
    return isPaintFor(skin, weapon) ? skin : -1;
}

// Gifts

void InventoryScript::GiveItem(FastInventar item, int count) {
    const NewThings given;
    bookGift(*Tess::GPS, item, count);
    given.carry();
}

void InventoryScript::giveItem(int item, int count) {
    Tess::SS->Request(requests::takePackGift(item, count), {*this, &InventoryScript::BuyPackDone});
}

// Conditions for buying

bool InventoryScript::canBuy(FastInventar item) const {
    const bool isItem = item.is(InventarType::items);
    if ((isItem ? Tess::GPS->itemUnlock : Tess::GPS->specUnlock)[item.Num]) return true;
    return Tess::GPS->playerLevel + 1 >= (isItem ? itemDesc : specItemDesc)[item.Num]->needLevel;
}

bool InventoryScript::needUnlock(FastInventar item) const {
    const bool isItem = item.is(InventarType::items);
    const auto& catalogue = isItem ? itemDesc : specItemDesc;
    for (int earlier = 0; earlier < item.Num; ++earlier) {
        const ItemDescObj& record = *catalogue[earlier];
        const bool counts = record.page == catalogue[item.Num]->page && !(isItem && record.Hidden);
        if (counts && !canBuy({item.Type, earlier})) return true;
    }
    return false;
}

}

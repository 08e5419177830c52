#include "game/server/InventoryScript.h"

#include "engine/base/Json.h"
#include "engine/graphics/Material.h"
#include "engine/scene/World.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ResourceManager.h"
#include "game/server/ServerScript.h"
#include "game/server/playerRecord.h"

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

template<class Record>
void number(const List<Asset<Record>>& catalogue) {
    for (size_t i = 0; i < catalogue.size(); ++i) catalogue[i]->id = static_cast<int>(i);
}

}

EnumNames enumNames(BonusVariableType) {
    EnumNames names;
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

void InventoryScript::BonusParams::describe(Describe<BonusParams>& bonus) {
    bonus.field("name", &BonusParams::name)
        .field("experience", &BonusParams::experience)
        .field("bonusesCount", &BonusParams::bonusesCount)
        .field("bonusVariable", &BonusParams::bonusVariable)
        .field("needForGetBonus", &BonusParams::needForGetBonus);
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
        .field("chosenSkin", &InventoryScript::chosenSkin)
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

InventoryScript::InventoryScript() : gameItemsGO(itemTemplate), charWeaponsGO(weaponTemplate) {}

void InventoryScript::created() {
    Tess::IS = *this;
    world().keep(object());
    number(weaponParams);
    number(itemDesc);
    number(specItemDesc);
    number(dressItems);
    number(skins);
    number(weaponSkins);
    number(cardParams);
    number(characters);
    number(appearance);
}

void InventoryScript::start() {
    for (const Asset<WeaponParamsObj>& weapon : weaponParams) weapon->setLevels(0, 0, 0, 0);
    if (Tess::GPS) tempClothes = Tess::GPS->playerClothes;
    onAssetsLoaded(0);
}

void InventoryScript::destroyed() { Tess::release(Tess::IS, *this); }

void InventoryScript::onAssetsLoaded(int) { isReady |= static_cast<bool>(Tess::ASS2); }

std::string InventoryScript::tempClothesStr() const { return DataUtils::Join(tempClothes, ';'); }

void InventoryScript::setInventoryPageType(int type) {
    if (inventoryPageType_ == type) return;
    inventoryPageType_ = type;
    clothesTypeNum = 0;
    selectedInventarItem = chosenInventarItem = {type, -1};
}

// The quick inventory

int InventoryScript::putToFastInvetar(FastInventar item) {
    auto isSame = [&](const FastInventar& slot) { return slot == item; };
    auto isFree = [](const FastInventar& slot) { return slot.Type == -1 || slot.Num == -1; };
    auto slot = std::find_if(fastInventar.begin(), fastInventar.end(), isSame);
    if (slot == fastInventar.end()) slot = std::find_if(fastInventar.begin(), fastInventar.end(), isFree);
    if (slot == fastInventar.end()) return 0;
    *slot = item;
    Tess::SS->SaveFastInventory(fastInventar);
    return static_cast<int>(slot - fastInventar.begin());
}

bool InventoryScript::resetInventory() {
    bool wasAny = false;
    const GameParamsScript& profile = *Tess::GPS;
    auto hasItem = [&](int item) {
        return item >= 0 && static_cast<size_t>(item) < profile.inventarItems.size() && profile.inventarItems[item] > 0;
    };
    for (FastInventar& slot : fastInventar) {
        const bool isGone = (slot.is(InventarType::weapons) && !profile.hasWeapon(slot.Num)) ||
                            (slot.is(InventarType::items) && !hasItem(slot.Num)) ||
                            (slot.is(InventarType::spec) && !profile.hasSpecial(slot.Num));
        if (isGone) slot = FastInventar::NONE;
        wasAny |= isGone;
    }
    return wasAny;
}

bool InventoryScript::checkDublicate(List<FastInventar>& slots) const {
    const auto end = slots.begin() + std::min<ptrdiff_t>(slots.size(), quickSlots - 1);
    const auto found = std::find(slots.begin(), end, chosenInventarItem);
    if (found == end) return true;
    *found = FastInventar::NONE;
    return false;
}

void InventoryScript::takeQuickInventory(const Json& saved) {
    const Json* code = saved.kind() == Json::Kind::object ? saved.find("a") : nullptr;
    if (!code || code->isNull()) return;
    const List<FastInventar> slots = readQuickInventory(code->text());
    for (size_t i = 0; i < slots.size(); ++i) fastInventar[i] = slots[i];
    resetInventory();
    const FastInventar& first = fastInventar[0];
    if (first.is(InventarType::weapons) && weaponParams[first.Num]->weaponGroup != WeaponGroup::melee)
        fastInventar[0] = FastInventar::NONE;
}

bool InventoryScript::isGun(const FastInventar& thing) const {
    const WeaponParamsObj* weapon = thing.is(InventarType::weapons) ? findWeapon(thing.Num) : nullptr;
    return weapon && weapon->weaponGroup != WeaponGroup::melee;
}

bool InventoryScript::isPaintFor(int skin, int weapon) const {
    return skin >= 0 && static_cast<size_t>(skin) < weaponSkins.size() && weaponSkins[skin]->weaponParams->id == weapon;
}

int InventoryScript::chosenPaint(int weapon) const {
    const int skin = Tess::GPS->weaponsCurrentSkin[static_cast<size_t>(weapon)];
    return isPaintFor(skin, weapon) ? skin : -1;
}

List<FastInventar> InventoryScript::ownWeapons() const {
    List<FastInventar> carried(weaponSlots);
    for (size_t slot = 0; slot < weaponSlots; ++slot) {
        const FastInventar& item = fastInventar[slot];
        if (item.is(InventarType::weapons) && findWeapon(item.Num) && Tess::GPS->hasWeapon(item.Num)) carried[slot] = item;
    }
    return carried;
}

void InventoryScript::lendWeapons(List<FastInventar>& carried, int character, int look, size_t most) const {
    if (character < 0 || static_cast<size_t>(character) >= characters.size()) return;
    const auto& looks = characters[character]->appearanceObj;
    if (looks.empty()) return;
    const auto& lent = looks[static_cast<size_t>(look) < looks.size() ? static_cast<size_t>(look) : 0]->weapons;
    for (size_t slot = 0; slot < std::min(lent.size(), most); ++slot) {
        if (lent[slot]) putIntoFreePlace(carried, {InventarType::weapons, lent[slot]->id});
    }
}

void InventoryScript::lendGun(List<FastInventar>& carried) const {
    constexpr int pistol = 1;
    const auto isLentGun = [&](const FastInventar& item) { return isGun(item) && !Tess::GPS->hasWeapon(item.Num); };
    if (std::ranges::none_of(carried, isLentGun)) putIntoFreePlace(carried, {InventarType::weapons, pistol});
}

List<FastInventar> InventoryScript::weaponsForBattle(int character) const {
    List<FastInventar> carried = ownWeapons();
    lendWeapons(carried, character, Tess::GPS->appearance[character]);
    lendGun(carried);
    return carried;
}

// Possessions

int InventoryScript::UseItem(int item) {
    int& count = Tess::GPS->inventarItems[item];
    if (count > 0) {
        --count;
        Tess::SS->UseItem(item);
    }
    if (count >= 1) return 0;
    count = 0;
    for (size_t i = 0; i + 1 < fastInventar.size(); ++i) {
        if (fastInventar[i] == FastInventar(InventarType::items, item)) fastInventar[i] = FastInventar::NONE;
    }
    return 0;
}

void InventoryScript::GiveItem(FastInventar item, int count) {
    constexpr int day = 86400, unlimited = 1;
    GameParamsScript& profile = *Tess::GPS;
    switch (static_cast<InventarType>(item.Type)) {
    case InventarType::items: profile.inventarItems[item.Num] += std::max(1, count); break;
    case InventarType::weapons: {
        int64_t& until = profile.inventarWeapons[item.Num];
        until = count == -1 ? unlimited : DataUtils::TimeAdd(static_cast<int>(until), count * day);
        break;
    }
    case InventarType::weaponSkin: profile.weaponsSkin[item.Num] = 1; break;
    case InventarType::spec: {
        int& until = profile.inventarSpecItems[item.Num];
        until = DataUtils::TimeAdd(until, std::max(1, count) * day);
        break;
    }
    case InventarType::character: profile.playerSkins[item.Num] = 1; break;
    case InventarType::characterSkin: profile.hasAppearance[item.Num] = 1; break;
    default: break;
    }
}

void InventoryScript::giveItem(int item, int count) {
    Tess::SS->Request(requests::takePackGift(item, count), {*this, &InventoryScript::BuyPackDone});
}

// A look brings its skin. A player who has its skin, and its headwear from another look, needn't buy it.
void InventoryScript::takeParts(const List<Asset<AppearanceDescObj>>& looks) {
    List<int>&has = Tess::GPS->hasAppearance, &skinsOwned = Tess::GPS->playerSkins;
    has[looks[0]->id] = 1;    // the first appearance comes with the character
    for (const Asset<AppearanceDescObj>& look : looks) {
        if (has[look->id]) skinsOwned[look->skin->id] = 1;
    }
    for (const Asset<AppearanceDescObj>& look : looks) {
        const bool hasHeadwear = std::ranges::any_of(
            looks, [&](const Asset<AppearanceDescObj>& other) { return has[other->id] && other->dress == look->dress; });
        if (hasHeadwear && skinsOwned[look->skin->id]) has[look->id] = 1;
    }
}

void InventoryScript::dressCharacters() {
    GameParamsScript& profile = *Tess::GPS;
    for (const Asset<CharacterParamsObj>& character : characters) {
        const int id = character->id;
        const auto look = static_cast<size_t>(profile.appearance[id]);
        const AppearanceDescObj& worn = *character->appearanceObj[look < character->appearanceObj.size() ? look : 0];
        takeParts(character->appearanceObj);
        profile.numSkinsCharacters[id] = profile.boughtSkins[id] >= 0 ? profile.boughtSkins[id] : worn.skin->id;
        profile.numClothesCharacters[id][0] = worn.dress->id;
        CardProgress& own = profile.usedCard[id][0];
        own = CardProgress(character->startedCard->id, profile.characterLvl[id]);    // has the character's level
    }
}

void InventoryScript::wearSkin(int skin) {
    const bool isKnown = skin >= 0 && static_cast<size_t>(skin) < skins.size();
    const int character = isKnown && skins[skin]->forCharacter >= 0 ? skins[skin]->forCharacter : skin;
    const List<int>& owned = Tess::GPS->playerCharacters;
    const bool isOwned = character >= 0 && static_cast<size_t>(character) < owned.size() && owned[character];
    if (!isOwned) return;
    Tess::GPS->playerCharacter = character;
    if (Tess::GPS->playerSkins[skin]) Tess::GPS->boughtSkins[character] = skin;
    dressCharacters();
}

void InventoryScript::applyAmmunition() {
    for (const Asset<WeaponParamsObj>& weapon : weaponParams) {
        if (weapon->bulletGroup == BulletGroup::none || weapon->initialAmountArray.empty()) continue;
        const int top = static_cast<int>(weapon->initialAmountArray.size()) - 1;
        weapon->initialAmountIndex = std::clamp(ammunitionLevels_[static_cast<int>(weapon->bulletGroup)], 0, top);
        weapon->initialAmount = weapon->initialAmountArray[weapon->initialAmountIndex];
    }
}

int InventoryScript::wearerOf(int skin, int person) const {
    constexpr size_t sides = 2;
    const bool isPlain = skin >= 0 && static_cast<size_t>(skin) < skins.size() && skins[skin]->plain;
    if (!isPlain || dyes.size() <= sides) return wearer::people;
    return wearer::dyed + static_cast<int>(sides + static_cast<unsigned>(person) % (dyes.size() - sides));
}

// Conditions for buying

int InventoryScript::needLevel(FastInventar item) const {
    if (item.is(InventarType::weapons)) return weaponParams[item.Num]->needLevel;
    return (item.is(InventarType::items) ? itemDesc : specItemDesc)[item.Num]->needLevel;
}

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

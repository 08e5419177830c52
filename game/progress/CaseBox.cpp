/*
 * Looks up the things that cases contain, names them and adds them to the profile. `record` leads
 * from a prize to its entry in the catalogues of Tess::IS, and the search for a case's contents,
 * for the codes of its drops and for the case of a prize all rest on it. `nameOf` and `take` use
 * the prize's number as an index without asking `record`, so they need a prize that exists. Of all
 * these, `take` alone changes the profile.
 */
#include "game/progress/CaseBox.h"

#include "game/core/DataUtils.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

namespace {

// The sign is tested before the cast, because −1 as a size_t would be a huge number.
template<class Record>
const CatalogueRecord* in(const List<Asset<Record>>& catalogue, int number) {
    return number >= 0 && static_cast<size_t>(number) < catalogue.size() ? &*catalogue[static_cast<size_t>(number)]
                                                                         : nullptr;
}

// The first match in the order of the catalogue counts. Without the test for `none`, a search for
// that type would find an item that belongs to no case.
FastInventar itemOf(CaseType type, ShopItemType kind) {
    for (const Asset<ItemDescObj>& item : Tess::IS->itemDesc) {
        if (type != CaseType::none && item->caseType == type && item->itemType == kind)
            return {InventarType::items, item->id};
    }
    return FastInventar::NONE;
}

// Null when there is no such case or when its record is of another class, since a dynamic_cast of
// null gives null again.
const CaseDescObj* contentsOf(CaseType type) {
    return dynamic_cast<const CaseDescObj*>(CaseBox::record(CaseBox::Find(type)));
}

// A record knows its id but not its kind, so each kind is tried with that id until the address is
// the same. For a weapon with id 7, item 7 is another object and the loop goes on to weapon 7.
// This needs catalogues in which the id of a record is also its index.
FastInventar prizeOf(const CatalogueRecord& thing) {
    for (InventarType kind : {InventarType::items, InventarType::weapons, InventarType::weaponSkin, InventarType::character,
                              InventarType::characterSkin, InventarType::spec}) {
        if (CaseBox::record({kind, thing.id}) == &thing) return {kind, thing.id};
    }
    return FastInventar::NONE;
}

}

FastInventar CaseBox::Find(CaseType type) { return itemOf(type, ShopItemType::cases); }

// A case that isn't in the catalogue gives no key either.
FastInventar CaseBox::FindKey(CaseType type) {
    const CaseDescObj* contents = contentsOf(type);
    return contents && contents->needKey ? itemOf(type, ShopItemType::keys) : FastInventar::NONE;
}

List<FastInventar> CaseBox::selectGameItems(CaseType type) {
    List<FastInventar> prizes;
    const CaseDescObj* contents = contentsOf(type);
    if (!contents) return prizes;
    for (const CaseDescObj::CaseDropDesc& drop : contents->items) {
        // Drops that `prizeOf` can't find are left out, so an index in this list may differ from
        // the one in `contents->items`.
        if (const FastInventar prize = prizeOf(*drop.item); prize.Type >= 0) prizes.push_back(prize);
    }
    return prizes;
}

// The result points into the catalogue, so the caller must not delete it. Numbers outside the
// catalogue and other kinds give null.
const CatalogueRecord* CaseBox::record(const FastInventar& prize) {
    const InventoryScript& inventory = *Tess::IS;
    switch (static_cast<InventarType>(prize.Type)) {
    case InventarType::items: return in(inventory.itemDesc, prize.Num);
    case InventarType::weapons: return in(inventory.weaponParams, prize.Num);
    case InventarType::weaponSkin: return in(inventory.weaponSkins, prize.Num);
    case InventarType::character: return in(inventory.skins, prize.Num);
    case InventarType::characterSkin: return in(inventory.dressItems, prize.Num);
    case InventarType::spec: return in(inventory.specItemDesc, prize.Num);
    default: return nullptr;
    }
}

// The class of the record decides, not the kind in the code. A prize without a record fails all
// the casts and ends at `none`.
CaseType CaseBox::typeOf(const FastInventar& prize) {
    const CatalogueRecord* thing = record(prize);
    if (auto* item = dynamic_cast<const ItemDescObj*>(thing)) return item->caseType;
    if (auto* weapon = dynamic_cast<const WeaponParamsObj*>(thing)) return weapon->caseType;
    if (auto* paint = dynamic_cast<const WSkinDescObj*>(thing)) return paint->caseType;
    if (auto* skin = dynamic_cast<const SkinDescObj*>(thing)) return skin->caseType;
    if (auto* clothes = dynamic_cast<const DressDescObj*>(thing)) return clothes->caseType;
    return CaseType::none;
}

std::string CaseBox::nameOf(const FastInventar& prize) {
    const auto number = static_cast<size_t>(prize.Num);
    switch (static_cast<InventarType>(prize.Type)) {
    case InventarType::items: return Localize::gameItemsNames[number];
    case InventarType::weapons: return Localize::weaponNames[number];
    case InventarType::weaponSkin: {
        // A paint is named together with its weapon, whose number comes from the paint's own
        // record.
        const auto weapon = static_cast<size_t>(Tess::IS->weaponSkins[number]->weaponParams->id);
        return Localize::weaponSkinNames[number] + ", " + Localize::weaponNames[weapon];
    }
    case InventarType::character: return Localize::skinName[number];
    case InventarType::characterSkin: return Localize::clothesName[number];
    case InventarType::spec: return Localize::specItemsName[number];
    default: return "";
    }
}

// The count matters for items and weapons. The other kinds are marked as owned or, for `spec`, get
// one more day, whatever the count says.
void CaseBox::take(const FastInventar& prize, std::string_view count) {
    GameParamsScript& profile = *Tess::GPS;
    const auto number = static_cast<size_t>(prize.Num);
    constexpr int forEver = 1, day = 86400;
    switch (static_cast<InventarType>(prize.Type)) {
    case InventarType::items: profile.inventarItems[number] += TryConvert::ToInt(count); break;
    case InventarType::weapons: {
        int64_t& until = profile.inventarWeapons[number];
        // With a plus sign the stored time moves on by one day of 86400 seconds. Without it, the
        // mark for ever replaces any time that was stored.
        until = count.starts_with('+') ? DataUtils::TimeAdd(static_cast<int>(until), day) : forEver;
        break;
    }
    case InventarType::weaponSkin: profile.weaponsSkin[number] = 1; break;
    case InventarType::character: profile.playerSkins[number] = 1; break;
    case InventarType::characterSkin: profile.playerIsClothes[number] = 1; break;
    case InventarType::spec: {
        int& until = profile.inventarSpecItems[number];
        until = DataUtils::TimeAdd(until, day);
        break;
    }
    default: break;
    }
}

}

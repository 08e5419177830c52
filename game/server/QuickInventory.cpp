#include "game/server/QuickInventory.h"

#include "game/catalogue/GameCatalogue.h"
#include "game/catalogue/secondLife.h"
#include "game/server/PlayerGoods.h"

#include <algorithm>
#include <tuple>

namespace tess {

namespace {

constexpr size_t placeable = QuickInventory::quickSlots - 1;    // slots that the player changes in the menu

bool owns(const PlayerGoods& goods, const FastInventar& thing) {
    const auto number = static_cast<size_t>(thing.Num);
    if (thing.is(InventarType::weapons)) return goods.hasWeapon(thing.Num);
    if (thing.is(InventarType::spec)) return goods.hasSpecial(thing.Num);
    return !thing.is(InventarType::items) || (number < goods.inventarItems.size() && goods.inventarItems[number] > 0);
}

}

std::optional<int> QuickInventory::place(FastInventar thing) {
    auto slot = std::ranges::find(fastInventar, thing);
    if (slot == fastInventar.end())
        slot = std::ranges::find_if(fastInventar, [](const FastInventar& it) { return it.Type == -1 || it.Num == -1; });
    if (slot == fastInventar.end()) return std::nullopt;
    *slot = thing;
    return static_cast<int>(slot - fastInventar.begin());
}

bool QuickInventory::placeNew(const FastInventar& thing) { return putIntoFreePlace(fastInventar, thing); }

bool QuickInventory::isForBattles(const FastInventar& thing) const {
    if (!thing.is(InventarType::items)) return true;
    const auto number = static_cast<size_t>(thing.Num);
    if (number >= catalogue_.itemDesc.size()) return false;
    const ItemDescObj& item = *catalogue_.itemDesc[number];
    constexpr int neverShown = 3;
    return thing.Num != secondLife && item.itemType != ShopItemType::cases && item.itemType != ShopItemType::keys &&
           item.page != neverShown;
}

void QuickInventory::placeSaved(const List<FastInventar>& saved, const PlayerGoods& owned) {
    for (size_t slot = 0; slot < saved.size(); ++slot) fastInventar[slot] = saved[slot];    // throws if there are too many
    dropLost(owned);
    const auto isUseless = [this](const FastInventar& thing) { return !isForBattles(thing); };    // earlier games took it
    std::ranges::replace_if(fastInventar, isUseless, FastInventar::NONE);
    if (catalogue_.isGun(fastInventar[0])) fastInventar[0] = FastInventar::NONE;
}

bool QuickInventory::dropLost(const PlayerGoods& owned) {
    bool wasAny = false;
    for (FastInventar& slot : fastInventar) {
        if (owns(owned, slot)) continue;
        slot = FastInventar::NONE;
        wasAny = true;
    }
    return wasAny;
}

void QuickInventory::dropItem(int item) {
    std::replace(fastInventar.begin(), fastInventar.begin() + placeable, {InventarType::items, item}, FastInventar::NONE);
}

bool QuickInventory::checkDublicate(List<FastInventar>& slots, const FastInventar& chosen) {
    const auto end = slots.begin() + std::min<ptrdiff_t>(slots.size(), placeable);
    const auto found = std::find(slots.begin(), end, chosen);
    if (found == end) return true;
    *found = FastInventar::NONE;
    return false;
}

// Weapons for a battle

List<FastInventar> QuickInventory::weaponsForBattle(const PlayerGoods& owned, int character) const {
    List<FastInventar> carried = ownWeapons(owned);
    lendWeapons(carried, character, owned.appearance[character]);
    lendGun(carried, owned);
    return carried;
}

List<FastInventar> QuickInventory::ownWeapons(const PlayerGoods& owned) const {
    List<FastInventar> carried(weaponSlots);
    for (size_t slot = 0; slot < weaponSlots; ++slot) {
        const FastInventar& thing = fastInventar[slot];
        if (thing.is(InventarType::weapons) && catalogue_.weapon(thing.Num) && owned.hasWeapon(thing.Num))
            carried[slot] = thing;
    }
    return carried;
}

void QuickInventory::lendWeapons(List<FastInventar>& carried, int character, int look, size_t most) const {
    if (character < 0 || static_cast<size_t>(character) >= catalogue_.characters.size()) return;
    const auto& looks = catalogue_.characters[character]->appearanceObj;
    if (looks.empty()) return;
    const auto& lent = looks[static_cast<size_t>(look) < looks.size() ? static_cast<size_t>(look) : 0]->weapons;
    for (size_t slot = 0; slot < std::min(lent.size(), most); ++slot) {
        if (lent[slot]) putIntoFreePlace(carried, {InventarType::weapons, lent[slot]->id});
    }
}

void QuickInventory::lendGun(List<FastInventar>& carried, const PlayerGoods& owned) const {
    constexpr int pistol = 1;
    const auto isLentGun = [&](const FastInventar& thing) { return catalogue_.isGun(thing) && !owned.hasWeapon(thing.Num); };
    if (std::ranges::none_of(carried, isLentGun)) putIntoFreePlace(carried, {InventarType::weapons, pistol});
}

// True as well when the thing has a place already.
bool QuickInventory::putIntoFreePlace(List<FastInventar>& places, const FastInventar& thing) const {
    if (places.contains(thing)) return true;
    const auto [first, last] = thing.is(InventarType::spec)    ? std::pair(firstRented, lastRented)
                               : thing.is(InventarType::items) ? std::pair(weaponSlots, firstRented - 1)
                               : catalogue_.isGun(thing)       ? std::pair(firstGun, weaponSlots - 1)
                                                               : std::pair<size_t, size_t>(0, 0);
    for (size_t place = first; place <= last; ++place) {
        if (places[place].Type >= 0) continue;
        places[place] = thing;
        return true;
    }
    return false;
}

// The most expensive gun is the best one. Guns without a price come from cases and rank above all others. Launchers rank
// last, since they hurt their owner at short range.
int QuickInventory::placeOfBestGun(const List<FastInventar>& places) const {
    const auto worth = [&](int place) {
        const WeaponParamsObj& gun = *catalogue_.weaponParams[static_cast<size_t>(places[static_cast<size_t>(place)].Num)];
        return std::tuple(gun.weaponGroup != WeaponGroup::special, gun.hidden, gun.price);
    };
    int best = -1;
    for (size_t place = firstGun; place < std::min(weaponSlots, places.size()); ++place) {
        const int number = static_cast<int>(place);
        if (catalogue_.isGun(places[place]) && (best < 0 || worth(number) > worth(best))) best = number;
    }
    return best;
}

}

#include "game/core/Tess.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

#include <algorithm>
#include <tuple>

// The first places of the quick inventory are for weapons: one for a melee weapon, then those for guns.
namespace tess {

const WeaponParamsObj* InventoryScript::findWeapon(int number) {
    const bool isKnown = Tess::IS && number >= 0 && static_cast<size_t>(number) < Tess::IS->weaponParams.size();
    return isKnown ? Tess::IS->weaponParams[number].get() : nullptr;
}

int InventoryScript::putIntoFreePlace(List<FastInventar>& places, const FastInventar& weapon) const {
    const bool forGuns = isGun(weapon);
    const size_t first = forGuns ? firstGun : 0, end = forGuns ? weaponSlots : first + 1;
    for (size_t place = first; place < end; ++place) {
        if (places[place].Type >= 0) continue;
        places[place] = weapon;
        return static_cast<int>(place);
    }
    return -1;
}

// The most expensive gun is the best one. Guns without a price come from cases and rank above all others. Launchers rank
// last, since they hurt their owner at short range.
int InventoryScript::placeOfBestGun(const List<FastInventar>& places) const {
    const auto worth = [&](int place) {
        const WeaponParamsObj& gun = *weaponParams[static_cast<size_t>(places[static_cast<size_t>(place)].Num)];
        return std::tuple(gun.weaponGroup != WeaponGroup::special, gun.hidden, gun.price);
    };
    int best = -1;
    for (size_t place = firstGun; place < std::min(weaponSlots, places.size()); ++place) {
        const int number = static_cast<int>(place);
        if (isGun(places[place]) && (best < 0 || worth(number) > worth(best))) best = number;
    }
    return best;
}

void InventoryScript::carryNewWeapon(int weapon) {
    const FastInventar thing(InventarType::weapons, weapon);
    if (!fastInventar.contains(thing) && putIntoFreePlace(fastInventar, thing) >= 0)
        Tess::SS->SaveFastInventory(fastInventar);
}

}

#include "game/server/weaponPlaces.h"

#include "game/core/Tess.h"
#include "game/server/InventoryScript.h"
#include "game/server/ServerScript.h"

#include <algorithm>
#include <tuple>

namespace tess {

int putIntoFreePlace(List<FastInventar>& places, const FastInventar& weapon) {
    const bool isGun = Tess::IS->isGun(weapon);
    const size_t first = isGun ? InventoryScript::firstGun : 0, end = isGun ? InventoryScript::weaponSlots : first + 1;
    for (size_t place = first; place < end; ++place) {
        if (places[place].Type >= 0) continue;
        places[place] = weapon;
        return static_cast<int>(place);
    }
    return -1;
}

// The dearest gun is the best one. Guns that only cases hold have no price and come before all others. Launchers come last,
// since they hurt their owner at short range.
int placeOfBestGun(const List<FastInventar>& places) {
    const auto worth = [&](int place) {
        const WeaponParamsObj& gun = *Tess::IS->weaponParams[static_cast<size_t>(places[static_cast<size_t>(place)].Num)];
        return std::tuple(gun.weaponGroup != WeaponGroup::special, gun.hidden, gun.price);
    };
    int best = -1;
    for (size_t place = InventoryScript::firstGun; place < std::min(InventoryScript::weaponSlots, places.size()); ++place) {
        const int number = static_cast<int>(place);
        if (Tess::IS->isGun(places[place]) && (best < 0 || worth(number) > worth(best))) best = number;
    }
    return best;
}

void carryNewWeapon(int weapon) {
    List<FastInventar>& places = Tess::IS->fastInventar;
    const FastInventar thing(InventarType::weapons, weapon);
    if (!places.contains(thing) && putIntoFreePlace(places, thing) >= 0) Tess::SS->SaveFastInventory(places);
}

}

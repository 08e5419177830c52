#include "game/battle/weaponsOnMap.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "game/battle/infection.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/weapons/WeaponWorld.h"

namespace tess {

Vector3 takeAny(std::vector<Vector3>& places) {
    const auto place = places.begin() + randomInt(0, static_cast<int>(places.size()));
    const Vector3 taken = *place;
    places.erase(place);
    return taken;
}

void layOutWeapons(const List<HideConfigObject::WeaponConfig>& rows, std::vector<Vector3>& places) {
    std::vector<int> most;
    for (const HideConfigObject::WeaponConfig& row : rows) most.push_back(row.maxCount);
    for (size_t row : infection::chooseWeapons(most, dice())) {
        if (places.empty()) return;
        const WeaponParamsObj& weapon = *rows[row].weaponToSpawn;
        realtime().createRoomObject("WeaponDrop", takeAny(places), noRotation,
                                    WeaponWorld::laidOut(weapon.id, weapon.initialAmount));
    }
}

}

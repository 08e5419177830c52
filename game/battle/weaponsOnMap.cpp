/*
 * Lays weapons out on the map and judges whether people lack guns. layOutWeapons spends the
 * caller's list of places through takeAny. FoundGuns needs look() to run throughout the round,
 * because areMissing() weighs the ids gathered there against the weapons that lie on the map now;
 * forget() empties them.
 */
#include "game/battle/weaponsOnMap.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/battle/infection.h"
#include "game/catalogue/WeaponParamsObj.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/weapons/WeaponWorld.h"

#include <algorithm>

namespace tess {

// The list must not be empty. The place is removed, so that no two weapons get the same entry.
Vector3 takeAny(std::vector<Vector3>& places) {
    const auto place = places.begin() + randomInt(0, static_cast<int>(places.size()));
    const Vector3 taken = *place;
    places.erase(place);
    return taken;
}

void layOutWeapons(const List<HideConfigObject::WeaponConfig>& rows, std::vector<Vector3>& places) {
    std::vector<int> most;
    // One entry for each row, in the same order, so that the chosen indexes fit rows as well.
    for (const HideConfigObject::WeaponConfig& row : rows) most.push_back(row.maxCount);
    for (size_t row : infection::chooseWeapons(most, dice())) {
        if (places.empty()) return;
        const WeaponParamsObj& weapon = *rows[row].weaponToSpawn;
        realtime().createRoomObject("WeaponDrop", takeAny(places), noRotation,
                                    WeaponWorld::laidOut(weapon.id, weapon.initialAmount));
    }
}

void FoundGuns::look() {
    for (const PlayerInfo& row : Tess::BCS->playersInfo) {
        const WeaponParamsObj* held = row.ps && !row.ps->bot ? row.ps->currentWeaponParams() : nullptr;
        // An id stays when the player later holds a melee weapon or none, until forget().
        if (held && row.ps->currentWeapon >= 0 && held->weaponGroup != WeaponGroup::melee) armed_.insert(row.onlineId);
    }
}

// Bots bring their own guns. In a long round, people have used up many weapons. So those that were found count, too.
bool FoundGuns::areMissing() const {
    constexpr float beside = 2;             // metres
    constexpr std::ptrdiff_t fewest = 6;    // weapons; each round begins with twice as many
    const Ref<NetworkPlayer> master = realtime().room()->master();
    const auto unarmed = std::ranges::count_if(Tess::BCS->playersInfo, [&](const PlayerInfo& row) {
        return row.ps && !row.ps->bot && row.pp != master && row.ps->presence() == Presence::living && !row.ps->isZombie() &&
               !armed_.contains(row.onlineId);
    });
    if (unarmed == 0) return false;
    const std::vector<Ref<Object>> places = world().tagged("RespWeapons");
    const auto lying = std::ranges::count_if(WeaponWorld::weaponList, [&](const Ref<WeaponWorld>& weapon) {
        // A weapon counts once even when it lies near two places.
        return weapon && weapon->object().isActive() && std::ranges::any_of(places, [&](const Ref<Object>& place) {
                   return glm::distance(place->transform().position(), weapon->transform().position()) < beside;
               });
    });
    // With 3 unarmed, 2 lying and 10 places, 3 armed give 5 < 6 and guns are missing; 4 armed give
    // 6 and they are not.
    return lying < unarmed && lying + std::ssize(armed_) < std::min(std::ssize(places), fewest);
}

}

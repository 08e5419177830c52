#include "game/weapons/attacks.h"

#include "engine/base/Allowance.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/referee/delays.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/ballistics.h"

#include <algorithm>

namespace tess {

bool isOwnerDead(const NetworkView& thing) {
    const Ref<NetworkPlayer> owner = thing.player();
    const Ref<Pawn> avatar = owner ? owner->avatar.as<Pawn>() : nullptr;
    return avatar && avatar->dead;
}

Ref<Pawn> pawnOfSender(int id, const CallInfo& info) {
    const Ref<NetworkView> view = id != 0 ? realtime().view(id) : nullptr;
    const bool isHis = view && (!realtime().room() || view->player() == info.sender);
    return isHis ? view->get<Pawn>() : nullptr;
}

Ref<ArmedPawn> avatarNear(const CallInfo& info, Vector3 place, float reach, const std::function<bool(ArmedPawn&)>& suits) {
    if (!info.sender) return {};
    for (const Ref<ArmedPawn>& avatar : world().all<ArmedPawn>()) {
        const Ref<NetworkView> view = avatar->view();
        const bool isNear = view && view->player() == info.sender && avatar->distanceFrom(place) < reach + delays::copyError;
        if (isNear && suits(*avatar)) return avatar;
    }
    return {};
}

// A player's bot may stand beside him and hold another weapon.
Ref<ArmedPawn> bringerOf(const NetworkView& thing, const std::string& projectile, bool mayHaveJumped) {
    constexpr float arm = 2;    // metres
    const char* objection = "nobody stands there";
    for (const Ref<ArmedPawn>& avatar : world().all<ArmedPawn>()) {
        const Ref<NetworkView> view = avatar->view();
        const bool isNear = view && view->player() == thing.player() &&
                            avatar->distanceFrom(thing.transform().position()) < arm + delays::copyError;
        if (!isNear) continue;
        const bool isThere = mayHaveJumped || !avatar->hasJumped();
        if (isThere && avatar->takeLaunch(projectile)) return avatar;
        objection = isThere ? "nobody there can have another one" : "its thrower has just jumped across the map";
    }
    static Allowance lines{1, 10};
    if (lines.take(1, steadyTime()))
        logWarning(formatText("{0} {1} does nothing here: {2}", projectile, thing.id, std::string(objection)));
    return {};
}

bool mayHurt(const Pawn& victim, const Attack& attack, const CallInfo& info) {
    if (!realtime().room()) return true;
    if (!info.sender) return false;
    if (info.sender == victim.view()->player()) return true;
    const Ref<Pawn> killer = pawnOfSender(idOfKiller(attack.killer), info);
    return killer && (attack.killer > 0) == bool(killer.as<ArmedPawn>());
}

int mostDamageOf(const Attack& attack, const Ref<ArmedPawn>& killer) {
    const WeaponParamsObj* weapon = killer ? InventoryScript::findWeapon(attack.weaponType) : nullptr;
    if (!weapon) return ballistics::strongestBlast;
    const int levels = Tess::GPS ? std::max(1, static_cast<int>(Tess::GPS->xpFromLvl.size()) - 1) : 1;
    return ballistics::mostOfOneHit(*weapon, ballistics::shotDamage(*weapon, std::clamp(killer->characterLevel, 0, levels),
                                                                    levels, killer->characterConf));
}

}

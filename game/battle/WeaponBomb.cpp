#include "game/battle/WeaponBomb.h"

#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "game/battle/BombController.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/BattleListener.h"

namespace tess {

namespace {

constexpr float reach = 2, farthest = 2.2f;    // metres
constexpr float steepest = 0.1f;               // squared distance of the floor's normal from straight up

}

void WeaponBomb::describe(Describe<WeaponBomb>& bomb) {
    bomb.field("reloadTime", &WeaponBomb::reloadTime).field("prefabName", &WeaponBomb::prefabName);
}

bool WeaponBomb::canPlant(Vector3 place) const {
    const auto* mode = dynamic_cast<const BombController*>(&rules());
    return mode && mode->canPlant(place);
}

void WeaponBomb::PrimaryAttack(const Shot&, const Asset<DamageMessage>&) {
    const Ref<ArmedPawn> carrier = holder.as<ArmedPawn>();
    if (_init || !carrier) return;
    if (!canPlant(carrier->transform().position()))
        return refuse(Localize::T("The bomb can be planted only at the marked places"));
    const Ray look = carrier->getCamRay(false);
    const auto floor = physics::raycast(look.origin, look.direction, reach, GameLayerMask::solid);
    if (!floor || glm::dot(floor->normal - up, floor->normal - up) >= steepest)
        return refuse(Localize::T("Look down: the bomb belongs on the floor"));
    if (!canPlant(floor->point)) return refuse(Localize::T("Look at the marked place: the bomb belongs there"));
    _init = true;
    _initialPos = floor->point;
    rechargingWeaponStart = gameTime();
    playOnce(shot);
}

void WeaponBomb::refuse(const std::string& why) const {
    if (Tess::BCS->gameProcess == Battle::GameProcess::game) tellBattle(&BattleListener::message, why, 3.f);
}

void WeaponBomb::update() {
    WeaponScript::update();
    const Ref<PlayerScript> carrier = holder.as<PlayerScript>();
    if (!_init || !carrier || !carrier->isOwn()) return;
    const float gone = gameTime() - rechargingWeaponStart;
    const bool goesOn = carrier->controls.fire && !carrier->dead && canPlant(_initialPos) &&
                        glm::distance(carrier->transform().position(), _initialPos) <= farthest;
    if (!goesOn) {
        _init = false;
        playOnce(empty);
    } else if (gone >= reloadTime) {
        plant(*carrier);
    } else {
        tellBattle(&BattleListener::goesOn, Localize::plant_msg, gone, reloadTime);
    }
}

void WeaponBomb::plant(PlayerScript& carrier) {
    constexpr float fall = 0.5f;    // metres
    _init = false;
    carrier.RemoveWeapon(weaponId);
    logInfo("drop bomb");
    layDown(_initialPos + up * fall);
}

// The master becomes the bomb's owner, so the bomb stays when the player who planted it leaves.
void WeaponBomb::layDown(Vector3 place, const Value& data) const {
    const Ref<Object> bomb = realtime().create(prefabName, place, noRotation, data);
    const Ref<NetworkPlayer> master = bomb ? realtime().room()->master() : nullptr;
    if (master) bomb->get<NetworkView>()->giveTo(*master);
}

}

#include "game/mapobjects/TrapScript.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/AudioSource.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/Conduct.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/attacks.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

void TrapScript::describe(Describe<TrapScript>& trap) {
    trap.field("activationTime", &TrapScript::activationTime)
        .field("pickpickTime", &TrapScript::pickpickTime)
        .field("reloadTime", &TrapScript::reloadTime)
        .field("damage", &TrapScript::damage)
        .field("damageRadius", &TrapScript::damageRadius)
        .field("freez", &TrapScript::freez)
        .field("once", &TrapScript::once)
        .field("health", &TrapScript::health)
        .method("ApplyDamage", &TrapScript::ApplyDamage)
        .method("DoExplosion", &TrapScript::DoExplosion)
        .method("DestroyAfterDamage", &TrapScript::DestroyAfterDamage)
        .remote("_Reload", &TrapScript::_Reload)
        .remote("_ApplyDamage", &TrapScript::_ApplyDamage, From::anyone);
}

void TrapScript::start() {
    if (isLate()) return remove();
    activeStartTime = gameTime() + activationTime - late();
    settle();
}

void TrapScript::triggerEntered(Collider& other) {
    const Ref<Pawn> pawn = pawnOf(other);
    if (!pawn || pawn->dead || !pawn->runsHere() || gameTime() < activeStartTime || !isFoe(*pawn)) return;
    if (pawn.as<ArmedPawn>() && Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative) return;
    StartExplosion();
}

void TrapScript::goOff() {
    if (Ref<AudioSource> sound = get<AudioSource>()) sound->play();
    invoke("DoExplosion", pickpickTime);
}

void TrapScript::DoExplosion() {
    if (Ref<ClipPlayer> jaws = object().getBelow<ClipPlayer>()) jaws->play();
    for (const Ref<Collider>& collider : physics::overlapSphere(transform().position(), damageRadius)) {
        Object& root = collider->object().root();
        const bool isKnown = std::ranges::find(rootObjects, Ref<Object>(root)) != rootObjects.end();
        if (collider->object().layer() == GameLayer::World || &root == &object() || isKnown) continue;
        rootObjects.push_back(root);
        hurt(root);
    }
    invoke("DestroyAfterDamage", reloadTime);
}

void TrapScript::hurt(Object& victim) {
    const Ref<Pawn> pawn = victim.get<Pawn>();
    const bool isArmed = runsHere() || gameTime() > activeStartTime - static_cast<float>(delays::usualPause);
    if (!isArmed || !pawn || !pawn->runsHere() || !isFoe(*pawn)) return;
    auto hit = make<DamageMessage>(hitOf(WeaponType::LandMine, 0));
    hit->damage = static_cast<int16_t>(damage);
    hit->damagePos = transform().position();
    hit->damageDir = up;
    victim.send("ApplyDamage", hit);
    if (!freez) return;
    auto hold = make<FreezeStruct>();
    hold->team = team;
    hold->freezeTime = reloadTime;
    victim.send("Freeze", hold);
}

void TrapScript::DestroyAfterDamage() {
    if (!runsHere()) return;
    if (once)
        remove();
    else
        view().call("_Reload", To::all);
}

void TrapScript::_Reload(const CallInfo&) { rearm(); }

void TrapScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (Tess::WHS) Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
    if (hit->damage != 0 && !rules().areMates(team, hit->team))
        view().call("_ApplyDamage", view().player(), hit->damage, hit->id_killer, hit->weaponType);
}

void TrapScript::_ApplyDamage(int16_t taken, int killer, int16_t weaponType, const CallInfo& info) {
    const bool isByMonster = rules().traits().hasMonsters && info.sender && info.sender->isMaster();
    if (taken <= 0 || !(isByMonster || Conduct::canBe(*this, {taken, killer, weaponType}, info))) return;
    if (health >= taken)
        health = static_cast<int16_t>(health - taken);
    else
        remove();
}

}

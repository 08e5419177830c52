#include "engine/animation/Animator.h"
#include "engine/graphics/Camera.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/core/ClientRoot.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/gameTypes.h"
#include "game/core/serverCodes.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/GameParamsScript.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/WeaponScript.h"

#include <algorithm>

// Firing, reloading and ammunition; the rules are in ballistics.h.
namespace tess {

namespace {

constexpr float crosshairRest = 0.2f;    // seconds after a shot

int topLevel() { return Tess::GPS ? std::max(1, static_cast<int>(Tess::GPS->xpFromLvl.size()) - 1) : 1; }

}

// The trigger

void ArmedPawn::fire() {
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!controls.fire || paused || isHide || !canUseWeapon || !weapon || !weaponGOScript || rechargingWeapon) return;
    if (nextShotTime > gameTime() || !weaponGOScript->canShoot()) return;
    int& clip = clips[currentWeapon];
    if (clip < weapon->UsingBullets) {
        view()->call("_CreateEmptyClipEvent", To::all, currentWeapon);
        nextShotTime = gameTime() + 1;
        ReloadGun();
        return;
    }
    if (rules().countsShots()) clip -= weapon->UsingBullets;
    // A held trigger keeps its rate at any frame rate: the delay within this frame is taken off the next interval.
    const float due = controls.fireNow ? gameTime() : std::max(nextShotTime, gameTime() - frameTime());
    nextShotTime = due + ballistics::interval(*weapon, characterConf);
    lastShotTime = gameTime();
    const Ray look = getCamRay(false);
    _CreateShot(aimedShot(look, weapon->Distance));
    view()->call("_CreateShotMin", To::others, look.direction);
}

void ArmedPawn::updateAim() {
    const WeaponParamsObj* weapon = currentWeaponParams();
    const float rested = gameTime() - lastShotTime - config().accuracyOffsetTime;
    if (weapon && rested > 0) scatter_.fade(weapon->AccuracyRestore, std::min(rested, frameTime()));
}

float ArmedPawn::shotSpread() const {
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!weapon) return 0;
    bool rests = !weapon->showAccuracy && gameTime() - lastShotTime > crosshairRest;
    return scatter_.degrees() + (rests ? 0 : ballistics::spread(*weapon, characterConf));
}

// A shot

// The own avatar hits what the player sees in the middle of the view. Bots have turned towards their target, so they need no ray.
Shot ArmedPawn::aimedShot(const Ray& look, float range) const {
    constexpr float armLength = 2;    // metres
    Shot shot = weaponGOScript->shotAt(look.at(range));
    const auto seen = isOwn() ? physics::raycast(look.origin, look.direction, range, GameLayerMask::all) : std::nullopt;
    if (!seen) return shot;
    // A muzzle can poke through a near wall, so this shot begins at the eyes.
    if (seen->distance > armLength)
        shot.target = seen->point;
    else
        shot.from = look.origin;
    return shot;
}

// The copy may still turn towards its target, so the call tells where the shot goes. A newcomer can get shots before the
// shooter's weapon; these are skipped.
void ArmedPawn::_CreateShotMin(Vector3 direction, const CallInfo&) {
    if (!(std::abs(glm::length(direction) - 1) < 0.01f)) throw std::invalid_argument("a shot without a direction");
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!weapon || !weaponGOScript || !CamerasOBJECT) return;
    _CreateShot(weaponGOScript->shotAt(CamerasOBJECT->transform().position() + direction * weapon->Distance));
}

void ArmedPawn::_CreateShot(const Shot& shot) {
    const WeaponParamsObj& weapon = *InventoryScript::findWeapon(shot.weapon);
    if (!isPlayedHere()) {
        constexpr auto jitter = static_cast<float>(delays::usualPause);    // calls come in unevenly
        if (gameTime() + jitter < nextShotTime) return;
        nextShotTime = std::max(nextShotTime, gameTime()) + 0.8f * ballistics::interval(weapon, characterConf);
        lastShotTime = gameTime();
    }
    if (animator) animator->setTrigger("Shoot");

    auto hit = make<DamageMessage>();
    hit->damage = runsHere() ? ballistics::shotDamage(weapon, characterLevel, topLevel(), characterConf) : int16_t(0);
    hit->id_killer = onlineId;
    hit->team = team;
    hit->weaponType = static_cast<int16_t>(shot.weapon);
    hit->attacker = *this;

    bool isFromTheHip = weapon.sniper && !_aimMode;
    weaponGOScript->accuarcy =
        scatter_.degrees() + (isFromTheHip ? config().sniperNoAimAccuracy : ballistics::spread(weapon, characterConf));
    scatter_.add(weapon.AccuracyOffset * (_aimMode ? 0.5f : 1));

    if (isOwn() && !view3face)
        weaponGOScript->PrimaryAttack(shot, hit);
    else
        weaponGOScript->WeaponShot(WeaponScript::projectileOf(shot.weapon), shot, hit);
}

// Reloading

bool ArmedPawn::hasLimitedAmmo() const { return rules().traits().findsAmmo && rules().countsShots(); }

void ArmedPawn::ReloadGun() {
    if (rechargingWeapon) return;
    setAimMode(false);
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!weapon || !weaponGOScript) return;
    const bool isFull = clips[currentWeapon] >= weapon->clipSize[weapon->currentClipSizeIndex];
    if (weapon->UsingBullets < 1 || (hasLimitedAmmo() && (isFull || bullets[currentWeapon] <= 0))) return;
    rechargingWeapon = true;
    rechargingWeaponStart = gameTime();
    view()->call("_CreateRechargeSound", To::all, currentWeapon);
    if (Tess::BCS && Tess::BCS->tutorialGO) Tess::BCS->tutorialGO->send("ReloadedGun");
}

float ArmedPawn::rechargeProgress() const {
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!rechargingWeapon || !weapon) return 0;
    return clamp01((gameTime() - rechargingWeaponStart) / weapon->reloadTime[weapon->currentReloadTimeIndex]);
}

void ArmedPawn::updateReload() {
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!weapon) return;
    if (weapon->UsingBullets > 0 && clips[currentWeapon] < 1 && nextShotTime <= gameTime() &&
        (bullets[currentWeapon] > 0 || !hasLimitedAmmo()))
        ReloadGun();
    if (!rechargingWeapon || rechargeProgress() < 1) return;
    rechargingWeapon = false;
    ballistics::Rounds now = ballistics::reloaded({clips[currentWeapon], bullets[currentWeapon]},
                                                  weapon->clipSize[weapon->currentClipSizeIndex], hasLimitedAmmo());
    clips[currentWeapon] = now.clip;
    bullets[currentWeapon] = now.reserve;
}

void ArmedPawn::_CreateRechargeSound(int, const CallInfo&) {
    const WeaponParamsObj* weapon = currentWeaponParams();
    if (!weapon || !weaponGOScript) return;
    weaponGOScript->WeaponReloadSound();
    if (!animator) return;
    animator->setFloat("Reload", 1 / weapon->reloadTime[weapon->currentReloadTimeIndex]);
    animator->setTrigger("IsReload");
}
void ArmedPawn::_CreateEmptyClipEvent(int, const CallInfo&) {
    if (weaponGOScript) weaponGOScript->WeaponEmptyClip();
}

// Found ammunition

void ArmedPawn::GetNewBullets(int amount) {
    for (size_t i = 0; i < bullets.size(); ++i) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[i];
        bullets[i] = std::min(bullets[i] + (amount != 0 ? amount : weapon.puckupAmount), weapon.maxAmount);
    }
}

bool ArmedPawn::needsBullets() const {
    for (size_t i = 0; i < bullets.size(); ++i) {
        if (bullets[i] < Tess::IS->weaponParams[i]->maxAmount) return true;
    }
    return false;
}

void ArmedPawn::RestoreBullets(const std::string& code) {
    for (size_t i = 0; i < bullets.size(); ++i) {
        const WeaponParamsObj& weapon = *Tess::IS->weaponParams[i];
        const int group = static_cast<int>(weapon.bulletGroup);
        if (group < 0 || code.size() < static_cast<size_t>(group) * 2 + 2) continue;
        bullets[i] += std::min(weapon.puckupAmount, DecodeServerCode(code.substr(static_cast<size_t>(group) * 2, 2)));
    }
}

}

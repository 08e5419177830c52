#include "game/player/Shooter.h"

#include "engine/base/Clock.h"
#include "engine/net/NetworkView.h"
#include "game/core/GameUtils.h"
#include "game/player/PlayerScript.h"
#include "game/referee/HazardReferee.h"
#include "game/referee/delays.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/BulletExplosiveScript.h"
#include "game/weapons/FreezeBullet.h"
#include "game/weapons/RocketScript.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/weapons/flights.h"
#include "game/weapons/hazards.h"

#include <algorithm>

namespace tess {

namespace {

template<class T>
Ref<T> bulletOf(const WeaponParamsObj& weapon) {
    const Asset<Template>& bullet = weapon.bulletGo.get();
    return bullet ? bullet->root().get<T>() : nullptr;
}

}

// A new copy may not know the avatar's weapon yet, and a client that has just come back knows only an old one.
bool Shooter::hasHeld(int weapon) const {
    return trail.isArriving(now) || firing.hasHeld(weapon, now, late) ||
           (firing.isUnknown() && trail.isNew(now) && avatar.canHold(weapon));
}

// The place of an avatar that was here before this client is unknown until its first record.
bool Shooter::isSomewhere() const { return trail.hasPlace() || trail.isAwaited(now); }

bool Shooter::takeLaunch(const std::string& projectile) const {
    constexpr double pauseOfItems = 2, together = 4;    // seconds; a card can throw a grenade beside the one of an item
    const std::vector<int> launchers = launchersOf(projectile);
    if (launchers.empty())
        return firing.launch(projectile, pauseOfItems, together, now, late) &&
               avatar.takeThing(projectile, firing.hasTurned(now, late));
    const auto held = std::ranges::find_if(launchers, [&](int weapon) { return hasHeld(weapon); });
    if (held == launchers.end()) return false;
    return firing.shoot(*held, projectile, rateOf(*InventoryScript::findWeapon(*held)), now, late);
}

// With all upgrades. In some events of the hunt, no shot uses up a round.
Rate Shooter::rateOf(const WeaponParamsObj& weapon) const {
    const double pause = ballistics::shortestInterval(weapon, avatar.characterConf);
    const bool hasClip = weapon.UsingBullets > 0 && !weapon.clipSize.empty() && !weapon.reloadTime.empty();
    if (!hasClip || !rules().countsShots()) return {pause};
    const double reload = std::ranges::min(weapon.reloadTime);
    return {pause, reload * weapon.UsingBullets / std::ranges::max(weapon.clipSize), reload};
}

ShotReferee Shooter::refereeOf(const Victim& victim) const {
    return {trail.way(), victim.way, now, trail.unseen(now), victim.since};
}

// The shooter may have seen the victim where it was earlier, if his client hears late of others.
std::string Shooter::objectionToWays(const Victim& victim,
                                     const std::function<std::string(const ShotReferee&)>& find) const {
    ShotReferee referee = refereeOf(victim);
    std::string objection = find(referee);
    if (objection.empty()) return "";
    referee.since -= delays::roundTrip;
    return find(referee).empty() && firing.forgiveLateView(now) ? "" : objection;
}

std::string Shooter::objectionTo(const Attack& attack, const Victim& victim) const {
    const WeaponParamsObj* weapon = InventoryScript::findWeapon(attack.weaponType);
    const std::string projectile = projectileInFlight(attack.weaponType);
    if (!isSomewhere()) return "nobody knows its place";
    if (weapon && !projectile.empty()) return objectionToBlast(*weapon, projectile, victim);
    if (!weapon || !hasHeld(attack.weaponType)) return "it holds " + std::to_string(avatar.currentWeapon);
    if (trail.isHidden(now)) return "nobody can see it";
    if (trail.isStray()) return "it is where nobody can stay";
    if (!trail.hasPlace() || victim.way.empty()) return objectionToRate(*weapon, victim);
    const float reach = weapon->Distance + avatar.characterConf.AoeRadius;
    std::string objection =
        objectionToWays(victim, [&](const ShotReferee& referee) { return referee.objectionToPlace(reach); });
    if (objection.empty()) objection = objectionToRate(*weapon, victim);
    if (objection.empty()) objection = objectionToWall(*weapon, victim, attack.damage);
    return objection;
}

// A bullet hits one victim, and a blow or a burst may hit several.
std::string Shooter::objectionToRate(const WeaponParamsObj& weapon, const Victim& victim) const {
    const bool isBlow = weapon.weaponGroup == WeaponGroup::melee;
    const bool bursts = bulletOf<BulletExplosiveScript>(weapon) || bulletOf<RocketScript>(weapon);
    const bool hitsOne = weapon.bulletGo.get() && !isBlow && !bursts && !victim.isCovered;
    const int hits = weapon.weaponGroup == WeaponGroup::shotgun ? ballistics::pellets : bursts ? victim.parts : 1;
    const bool isPossible = firing.hit(hitsOne ? 0 : victim.id, weapon.id, rateOf(weapon), 1.0 / hits, now, late);
    return isPossible ? "" : "no weapon fires so fast";
}

std::string Shooter::objectionToWall(const WeaponParamsObj& weapon, const Victim& victim, int damage) const {
    if (!trail.hasRecord() && trail.isArriving(now)) return "";
    const bool isBlow = weapon.weaponGroup == WeaponGroup::melee;
    if (!isBlow && !bulletOf<BulletScript>(weapon)) return "";
    const Ref<BulletExplosiveScript> burst = bulletOf<BulletExplosiveScript>(weapon);
    const float around =
        victim.stride + (burst ? burst->explosionRadius : 0) + (isBlow ? avatar.characterConf.AoeRadius : 0);
    const std::string& wall = firing.wallBefore(victim.id, gameTime(), [&] {
        return objectionToWays(victim,
                               [&](const ShotReferee& referee) { return referee.objectionToSight(around, isFreeOfCubes); });
    });
    return wall.empty() || firing.forgiveWall(damage, victim.health, now) ? "" : wall;
}

std::string Shooter::objectionToBlast(const WeaponParamsObj& weapon, const std::string& projectile,
                                      const Victim& victim) const {
    const std::string objection = tess::objectionToBlast(projectile, victim, avatar.view()->player(), late);
    if (objection.empty()) return "";
    const Asset<Template> shot = WeaponScript::projectileOf(weapon.id);
    const Ref<RocketScript> rocket = shot ? shot->root().get<RocketScript>() : nullptr;
    return rocket && late > delays::usualPause ? objectionToLateRocket(weapon, rocket->explosionRadius, victim) : objection;
}

// After a stall, copies fire some rockets from where the shooter was before, and skip others. So only the shooter's view counts.
std::string Shooter::objectionToLateRocket(const WeaponParamsObj& weapon, float radius, const Victim& victim) const {
    if (!hasHeld(weapon.id)) return "nobody has seen it fly";
    if (!trail.hasPlace() || victim.way.empty()) return objectionToRate(weapon, victim);
    const std::string objection = objectionToWays(victim, [&](const ShotReferee& referee) {
        const std::string tooFar = referee.objectionToPlace(weapon.Distance);
        return tooFar.empty() ? referee.objectionToSight(victim.stride + radius, isFreeOfCubes) : tooFar;
    });
    return objection.empty() ? objectionToRate(weapon, victim) : objection;
}

// A shot freezes only one victim, and reloading takes time. So an avatar can't freeze more often than this.
bool Shooter::takeFreeze(const Victim& victim, float seconds) const {
    for (int number = 0; const WeaponParamsObj* weapon = InventoryScript::findWeapon(number); ++number) {
        const Asset<Template> shot = WeaponScript::projectileOf(number);
        const Ref<FreezeBullet> ice = shot ? shot->root().get<FreezeBullet>() : nullptr;
        if (!ice || seconds > ice->freezeTime || !hasHeld(number) || !isSomewhere()) continue;
        const bool isKnown = trail.hasPlace() && !victim.way.empty();
        if (isKnown && !refereeOf(victim).objectionToPlace(weapon->Distance).empty()) return false;
        if (isKnown && !objectionToWall(*weapon, victim, 0).empty()) return false;
        const Rate rate = rateOf(*weapon);
        return firing.freeze(rate.pause + rate.reload, now, late);
    }
    return false;
}

}

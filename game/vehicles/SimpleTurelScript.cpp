/*
 * Runs a mounted gun that its gunner aims with his own view. His client turns the platform, checks
 * heat and pause, and sends each shot to all clients, where _CreateShot() finds the target point
 * and starts a routine that fires the barrels one after another. Between shots, NetSender() and
 * _NS() carry the platform's rotation and the heat to the other clients, and TransportUpdate()
 * glides their platforms towards it and cools the gun.
 */
#include "game/vehicles/SimpleTurelScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/core/Localize.h"
#include "game/player/PlayerScript.h"
#include "game/player/TessInput.h"
#include "game/rules/BattleListener.h"
#include "game/weapons/BulletScript.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float heatOfShot = 0.1f, heatOfTooMany = 0.3f, cooling = 0.15f;    // a second
constexpr float steepest = 35;                                               // degrees

}

void SimpleTurelScript::describe(Describe<SimpleTurelScript>& gun) {
    gun.field("platform", &SimpleTurelScript::platform)
        .field("turrelGun", &SimpleTurelScript::turrelGun)
        .field("turrelShoot", &SimpleTurelScript::turrelShoot)
        .field("bulletGO", &SimpleTurelScript::bulletGO)
        .field("damage", &SimpleTurelScript::damage)
        .field("distance", &SimpleTurelScript::distance)
        .field("shootDeltaTime", &SimpleTurelScript::shootDeltaTime)
        .field("overHeat", &SimpleTurelScript::overHeat)
        .remote("_CreateShot", &SimpleTurelScript::_CreateShot, From::anyone)
        .remote("_NS", &SimpleTurelScript::_NS, From::anyone);
}

void SimpleTurelScript::created() {
    TransportScript::created();
    // Until the first message arrives, a copy glides towards this rotation, so the platform stays
    // as it was placed.
    newRotation = platform->transform().rotation();
}

void SimpleTurelScript::TransportDrive(int place) {
    if (place == 0 && !localDriver()->paused) DriveCar();
}

void SimpleTurelScript::DriveCar() {
    static const Name fire1 = "Fire1";
    PlayerScript& gunner = *localDriver();
    // The limit is written back to the gunner, so his view and the gun stop together.
    gunner.rotationY = std::clamp(gunner.rotationY, -steepest, steepest);
    platform->transform().setRotation(rotationFromAngles({-gunner.rotationY, gunner.rotationX, 0}));
    if (overHeat >= 1) {
        // A shot needs heat below 1 and adds at most 0.4, so the longest wait is 0.4 / 0.15, about
        // 2.7 seconds.
        constexpr float longest = (heatOfShot + heatOfTooMany) / cooling;
        tellBattle(&BattleListener::goesOn, Localize::T("Too hot: {0:0} s"), longest - (overHeat - 1) / cooling, longest);
    }
    if (TessInput::GetAxis(fire1) == 0 || overHeat >= 1 || gameTime() - lastShootTime <= shootDeltaTime) return;
    CreateShot(gunner.getCamRay(false));
    overHeat += heatOfShot;
    // The shot that passes 1 costs extra: from 0.95 the heat goes to 1.05 and then to 1.35, which
    // takes about 2.3 seconds to cool down to 1.
    if (overHeat > 1) overHeat += heatOfTooMany;
}

void SimpleTurelScript::CreateShot(const Ray& aim) { view().call("_CreateShot", To::all, aim.origin, aim.direction); }

void SimpleTurelScript::_CreateShot(Vector3 rayOrigin, Vector3 rayDirection, const CallInfo& info) {
    constexpr float around = 12;    // metres from the gun to its gunner's eyes
    const bool isReal = glm::distance(rayOrigin, transform().position()) < around && glm::length(rayDirection) > 0.5f;
    // Within a room, only a message from the client that moves the gun counts. Without a driver
    // there is nobody to credit with the hit.
    if (!isReal || !localDriver() || (realtime().room() && !isMovedBy(info.sender))) return;
    lastShootTime = gameTime();
    const LayerMask targets = GameLayerMask::all | (localDriver()->isOwn() ? 0 : GameLayerMask::this_player);
    const auto seen = physics::raycast(rayOrigin, rayDirection, distance, targets);
    auto hit = make<DamageMessage>();
    // Each client makes its own bullets, but only those on the gunner's client carry damage;
    // otherwise one shot would hurt once for each client.
    hit->damage = static_cast<int16_t>(localDriver()->isOwn() ? damage : 0);
    hit->id_killer = localDriver()->onlineId;
    hit->team = localDriver()->team;
    hit->weaponType = WeaponType::Bot;
    hit->attacker = localDriver();
    startRoutine(CreateBullet(rayOrigin, seen ? seen->point : rayOrigin + normalized(rayDirection) * distance, hit));
}

// All barrels together fire once in each pause.
Hazard::Harm SimpleTurelScript::harm() const {
    // With a pause of 0.6 seconds and three barrels, this gives a hit every 0.2 seconds. A gun
    // without barrels counts as one, which avoids a division by zero.
    return {WeaponType::Bot, damage, distance, shootDeltaTime / static_cast<float>(std::max<size_t>(turrelShoot.size(), 1))};
}

// Bullets can hit after the gunner has left his seat.
bool SimpleTurelScript::isUsedBy(const Ref<NetworkPlayer>& player, bool) const {
    constexpr float flight = 1;    // seconds
    return wasDrivenBy(player, flight);
}

// The muzzles share the time between two shots.
Routine SimpleTurelScript::CreateBullet(Vector3 eyes, Vector3 shotPoint, Asset<DamageMessage> hit) {
    for (size_t i = 0; i < turrelShoot.size(); ++i) {
        if (i > 0) co_await seconds(shootDeltaTime / static_cast<float>(turrelShoot.size()));
        // Read after the wait, since the platform may have turned since the last barrel fired; the
        // target point stays that of the shot.
        Vector3 muzzle = turrelShoot[i]->transform().position();
        // The gunner looks over edges that are higher than the muzzles. Then the bullet flies along his view.
        const float way = glm::distance(muzzle, shotPoint), margin = 0.3f;
        const Vector3 view = normalized(shotPoint - eyes);
        // The ray ends 0.3 metres before the target, or the surface that is aimed at would itself
        // count as an obstacle. A blocked bullet starts on the gunner's line of sight, level with
        // the muzzle but never behind his eyes.
        if (physics::raycast(muzzle, shotPoint - muzzle, std::max(way - margin, 0.f), GameLayerMask::solid))
            muzzle = eyes + view * std::max(glm::dot(muzzle - eyes, view), 0.f);
        Object& bullet = CachedObject::Instantiate(bulletGO, muzzle, lookRotation(shotPoint - muzzle));
        if (Ref<BulletScript> shot = bullet.get<BulletScript>()) {
            shot->shooter = localDriver();
            shot->shotPoint = shotPoint;
        }
        bullet.sendRequired("SetDamageParam", hit);
        if (Ref<AudioSource> sound = turrelShoot[i]->get<AudioSource>()) sound->play();
        for (const Ref<ParticleSystem>& flash : turrelShoot[i]->getAllBelow<ParticleSystem>()) flash->play();
    }
}

void SimpleTurelScript::TransportUpdate(int) {
    // The client that moves the gun keeps the target equal to the real rotation, so nothing jerks
    // back when another client takes over.
    if (isMovedHere())
        newRotation = platform->transform().rotation();
    else
        platform->transform().setRotation(
            slerp(platform->transform().rotation(), newRotation, clamp01(frameTime() * Realtime::streamsPerSecond * 2)));
    if (gameTime() - lastShootTime < shootDeltaTime) {
        constexpr float spin = 10 * 57.3f;    // degrees a second
        for (const Ref<Object>& barrel : turrelGun)
            barrel->transform().setLocalRotation(barrel->transform().localRotation() *
                                                 rotationAbout(forward, spin * frameTime()));
    }
    // Every client cools the gun by itself, so the heat keeps falling between messages.
    overHeat = std::max(0.f, overHeat - cooling * frameTime());
}

void SimpleTurelScript::NetSender() { view().call("_NS", To::others, platform->transform().rotation(), overHeat); }

void SimpleTurelScript::_NS(Quaternion rotation, float heat, const CallInfo& info) {
    // The conditions are negated so that NaN, which fails every comparison, is refused too. Honest
    // heat stays below 1.4, well within the limit of 2.
    if (!isMovedBy(info.sender) || !(std::abs(glm::length(rotation) - 1) < 0.01f) || !(heat >= 0 && heat < 2)) return;
    newRotation = rotation;
    overHeat = heat;
}

}

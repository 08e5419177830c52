#include "game/ai/AutoCanon.h"

#include "engine/graphics/Renderer.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/player/Conduct.h"
#include "game/player/PlayerScript.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"
#include "game/weapons/ballistics.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float chest = 0.6f;    // metres above the feet

}

void AutoCanon::describe(Describe<AutoCanon>& turret) {
    turret.field("head", &AutoCanon::head)
        .field("gun", &AutoCanon::gun)
        .field("bulletGO", &AutoCanon::bulletGO)
        .field("ragdoll", &AutoCanon::ragdoll)
        .field("damage", &AutoCanon::damage)
        .field("maxAmmo", &AutoCanon::maxAmmo)
        .field("maxHealth", &AutoCanon::maxHealth)
        .field("AngelSpeed", &AutoCanon::AngelSpeed)
        .field("shootDelay", &AutoCanon::shootDelay)
        .field("accuarcy", &AutoCanon::accuarcy)
        .field("fatalDistance", &AutoCanon::fatalDistance)
        .field("minShotDist", &AutoCanon::minShotDist)
        .field("_ammo", &AutoCanon::_ammo)
        .field("_health", &AutoCanon::_health)
        .method("ApplyDamage", &AutoCanon::ApplyDamage)
        .method("OwnerIsDead", &AutoCanon::OwnerIsDead)
        .method("Remove", &AutoCanon::Remove)
        .method("Aim", &AutoCanon::Aim)
        .remote("_FireGun", &AutoCanon::_FireGun)
        .remote("_ApplyDamage", &AutoCanon::_ApplyDamage, From::anyone)
        .remote("_Die", &AutoCanon::_Die);
}

void AutoCanon::created() {
    device_ = get<PlacedDevice>();
    kind = 1;
    _ammo = maxAmmo;
    _health = maxHealth;
}

void AutoCanon::start() {
    if (gun) {
        gun->holder = *this;
        gun->accuarcy = accuarcy;
        gun->fatalDistance = fatalDistance;
        gun->SetView(true);
    }
    const Vector3 ground = device_->settle();
    if (!runsHere()) return;
    constexpr float flat = 0.8f;    // cosine of the steepest slope that holds the turret
    if (ground.y <= flat) return Remove();
    replaceOther();
    invokeRepeating("Aim", 1, 1);
}

void AutoCanon::replaceOther() const {
    for (const Ref<AutoCanon>& other : world().all<AutoCanon>()) {
        if (other.get() != this && other->runsHere() && other->device_->playerId == device_->playerId) other->Remove();
    }
}

// A changed program may keep all its turrets, and only the newest one counts. Bullets of the last one are still in the air. A stalled
// line brings them together with the new turret.
Hazard::Harm AutoCanon::harm() const {
    constexpr float flight = 1;    // seconds
    const bool isReplaced = std::ranges::any_of(world().all<AutoCanon>(), [this](const Ref<AutoCanon>& other) {
        const float age = other->view()->age();
        return other->device_->playerId == device_->playerId && age > flight + other->device_->late() && age < view()->age();
    });
    if (isReplaced) return {};
    // Bullets that miss their target fly on until they do no more damage.
    const float farthest = std::max(minShotDist, fatalDistance + 2 * static_cast<float>(damage));
    return {WeaponType::Bot, static_cast<float>(damage), farthest, shootDelay};
}

void AutoCanon::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(_ammo);
        stream.write(head->transform().rotation());
    } else {
        _ammo = stream.read<int>();
        head->transform().setRotation(stream.read<Quaternion>());
    }
}

// Looks for the nearest foe in sight.

bool AutoCanon::sees(const Pawn& pawn) const {
    const Vector3 from = (gun ? gun->transform() : transform()).position(),
                  way = pawn.transform().position() + up * chest - from;
    return !physics::raycast(from, way, glm::length(way), GameLayerMask::solid);
}

void AutoCanon::Aim() {
    float nearest = minShotDist;
    target_ = {};
    for (const Ref<Pawn>& pawn : world().all<Pawn>()) {
        const bool isFoe = pawn != *this && !pawn->dead && pawn->view() && pawn->view()->id != device_->playerId &&
                           pawn->presence() == Presence::living && device_->isFoe(*pawn);
        if (!isFoe) continue;
        const float distance = glm::distance(transform().position(), pawn->transform().position());
        if (distance >= nearest || !sees(*pawn)) continue;
        nearest = distance;
        target_ = pawn;
    }
}

// The turret hardly tilts its head: it looks level at near foes, and at most 2 metres above or below its place at others.
bool AutoCanon::turnTo(Vector3 point) {
    constexpr float near = 10, highest = 2, aligned = 0.1f;    // metres, degrees
    Vector3 way = point - transform().position();
    way.y = glm::length(way) < near ? 0 : std::clamp(way.y, -highest, highest);
    const Quaternion wanted = lookRotation(way);
    head->transform().setRotation(rotateTowards(head->transform().rotation(), wanted, AngelSpeed * frameTime()));
    return angleBetween(head->transform().rotation(), wanted) < aligned;
}

void AutoCanon::update() {
    team = device_->team;
    if (dead || !runsHere()) return;
    if (target_ && target_->dead) target_ = {};
    if (!target_) return;
    const Vector3 point = target_->transform().position() + up * chest;
    if (!turnTo(point) || _ammo < 1 || nextShoot > gameTime()) return;
    --_ammo;
    nextShoot = gameTime() + shootDelay;
    view()->call("_FireGun", To::all, point);
    if (_ammo < 1) Remove();
}

void AutoCanon::_FireGun(Vector3 point, const CallInfo&) {
    if (dead || !gun) return;
    auto hit = make<DamageMessage>(device_->hitOf(WeaponType::Bot, static_cast<float>(damage)));
    hit->attacker = *this;
    gun->WeaponShot(bulletGO, gun->shotAt(point), hit);
}

// Destruction

void AutoCanon::ApplyDamage(const Asset<DamageMessage>& hit) {
    const Ref<PlayerScript> killer = PlayerScript::FromId(hit->id_killer);
    if (!killer || !device_->isFoe(*killer) || hit->weaponType == WeaponType::Bot) return;
    if (Tess::WHS) Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
    if (hit->damage != 0) view()->call("_ApplyDamage", view()->player(), hit->damage, hit->id_killer, hit->weaponType);
}

void AutoCanon::_ApplyDamage(int16_t taken, int killer, int16_t weaponType, const CallInfo& info) {
    if (taken <= 0 || dead || !Conduct::canBe(*device_, {taken, killer, weaponType}, info)) return;
    _health -= std::min<int>(taken, ballistics::strongestBlast);
    if (_health < 1) Remove();
}

void AutoCanon::Remove() {
    if (runsHere() && !dead) view()->call("_Die", To::all);
}

void AutoCanon::_Die(const CallInfo&) {
    constexpr float remains = 2;    // seconds until the wreck disappears
    if (dead) return;
    dead = true;
    cancelAll();
    if (ragdoll) CopyTransformsRecurse(object(), copy(ragdoll, transform().position(), transform().rotation()));
    for (const Ref<Renderer>& part : object().getAllBelow<Renderer>()) part->setEnabled(false);
    for (const Ref<Collider>& part : object().getAllBelow<Collider>()) part->setEnabled(false);
    if (runsHere()) invoke("networkDestroy", remains);
}

}

#include "game/weapons/BulletScript.h"

#include "engine/base/Random.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/Object.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/rules/Pawn.h"
#include "game/weapons/ballistics.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

namespace {

// Bones instead of whole avatars
constexpr LayerMask ofBullets = GameLayerMask::all & ~layerBits(GameLayer::Player, GameLayer::Monster);
constexpr float near = 0.25f;

std::array<RayHit, 8> hits;    // of the current shot

}

void BulletScript::describe(Describe<BulletScript>& bullet) {
    bullet.field("bulletTrace", &BulletScript::bulletTrace)
        .field("traceFollowWeapon", &BulletScript::traceFollowWeapon)
        .field("sound", &BulletScript::sound)
        .field("distance", &BulletScript::distance)
        .method("SetDamageParam", &BulletScript::SetDamageParam)
        .method("ForceBackRigidbodies", &BulletScript::ForceBackRigidbodies);
}

void BulletScript::created() {
    if (!dm) dm = make<DamageMessage>();
    hasHit_ = false;
}

void BulletScript::SetDamageParam(const Asset<DamageMessage>& hit) {
    dm->damage = hit->damage;
    dm->id_killer = hit->id_killer;
    dm->weaponType = hit->weaponType;
    dm->team = hit->team;
    dm->attacker = hit->attacker;
}

void BulletScript::start() {
    if (sound) CachedObject::Instantiate(sound, transform().position(), transform().rotation());
    fly(scattered(transform().forward(), accuarcy), dm->damage);
    if (hasHit_) invoke("ForceBackRigidbodies", 0.2f);
}

Vector3 BulletScript::scattered(Vector3 direction, float degrees) {
    return lookRotation(direction) * rotationFromAngles(dice().inSphere() * degrees) * forward;
}

namespace {

// Buttons, flags and other things to touch have volumes that no shot can damage.
bool letsThrough(const Collider& part) {
    static const Name damage = "ApplyDamage";
    return part.isTrigger() && std::ranges::none_of(part.object().root().components(), [](const Component* component) {
               return component->type().method(damage);
           });
}

}

// Only shots of others can hit the own avatar.
LayerMask BulletScript::targets() const {
    return shooter && shooter->isOwn() ? ofBullets : ofBullets | GameLayerMask::this_player;
}

bool BulletScript::Raycast(Vector3 from, Vector3 direction, RayHit& nearest, float length, LayerMask layers) const {
    size_t count = physics::raycastAll(hits, from, direction, length, layers);
    for (size_t i = 0; i < count; ++i) {
        if ((shooter && hits[i].collider->object().isBelow(shooter->object())) || letsThrough(*hits[i].collider)) continue;
        nearest = hits[i];
        return true;
    }
    return false;
}

std::optional<RayHit> BulletScript::shootFar(const Asset<Template>& sparkles) {
    if (sound) CachedObject::Instantiate(sound, transform().position(), transform().rotation());
    hitDir = scattered(transform().forward(), accuarcy);
    const bool isOwn = shooter && shooter->isOwn();
    RayHit hit;
    hasHit_ = Raycast(transform().position(), hitDir, hit, distance,
                      isOwn ? GameLayerMask::obstacles & ~GameLayerMask::this_player : GameLayerMask::obstacles);
    BulletTrace(hasHit_ ? hit.point : transform().position() + hitDir * distance);
    if (!hasHit_) return {};
    hitPos = hit.point;
    if (sparkles) CachedObject::Instantiate(sparkles, hit.point, rotationBetween(forward, hit.normal));
    return hit;
}

// The ray ends a little behind the aimed point, because a nearby victim is aimed at by his capsule while his bones lie
// behind it.
void BulletScript::fly(Vector3 direction, int damage) {
    const Vector3 from = transform().position(), way = shotPoint - from;
    hitDir = direction;
    const float length = std::max(glm::dot(way, way), glm::length(way) + 1);
    if (RayHit hit; Raycast(from, direction, hit, length, targets())) {
        hitPos = hit.point;
        hasHit_ = true;
        BulletTrace(hit.point);
        DoDamage(*hit.collider, hit.point, hit.normal, hit.distance, damage);
        return;
    }
    BulletTrace(from + direction * glm::length(way));
    if (std::vector<Ref<Collider>> there = physics::overlapSphere(shotPoint, near, targets()); !there.empty())
        DoDamage(*there.front(), shotPoint, -direction, 0, damage);
}

void BulletScript::DoDamage(Collider& target, Vector3 point, Vector3 normal, float distance, int damage) {
    Object& hit = target.object();
    if (shooter && hit.isBelow(shooter->object())) return;
    if (hit.layer() == GameLayer::World) {
        if (!Tess::WHS) return;
        Tess::WHS->PlayWorldHit(point, SoundHitType::bullet);
        Tess::WHS->PlayWorldSparks(point, normal, SoundHitType::bullet, false);
        return;
    }
    dm->damage = ballistics::damageAt(damage, distance, fatalDistance);
    dm->damagePos = point;
    dm->damageDir = shooter ? normalized(shooter->transform().position() + up - point) : normal;
    dm->tr = hit;
    hit.root().send("ApplyDamage", dm);
}

void BulletScript::BulletTrace(Vector3 end) {
    if (!bulletTrace) return;
    if (end != transform().position())
        bulletTrace->transform().setPose(transform().position(), lookRotation(end - transform().position()));
    if (traceFollowWeapon) bulletTrace->setParent(&object());
    bulletTrace->send("SetBulletTrace", end);
}

void BulletScript::push(Vector3 point, Vector3 impulse) {
    for (const Ref<Collider>& collider : physics::overlapSphere(point, near)) {
        if (Ref<RigidBody> body = collider ? collider->body() : nullptr) body->addImpulseAt(impulse, point);
    }
}

void BulletScript::ForceBackRigidbodies() { push(hitPos, hitDir * static_cast<float>(dm->damage)); }

}

#include "game/ai/KillDummy.h"

#include "engine/animation/Animator.h"
#include "engine/physics/Ragdoll.h"
#include "engine/scene/Object.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

void KillDummy::describe(Describe<KillDummy>& dummy) {
    dummy.field("fatalAngle", &KillDummy::fatalAngle)
        .field("maxHealth", &KillDummy::maxHealth)
        .field("health", &KillDummy::health)
        .method("ApplyDamage", &KillDummy::ApplyDamage)
        .method("GetUp", &KillDummy::GetUp);
}

void KillDummy::created() {
    anim = get<Animator>();
    head_ = anim ? anim->bone(Bone::head) : nullptr;
    health = maxHealth;
}

bool KillDummy::isKicked(const DamageMessage& hit) const {
    const Vector3 from(hit.damageDir.x, 0, hit.damageDir.z);
    return hit.weaponType == WeaponType::Kick && angleBetween(from, transform().forward()) < fatalAngle;
}

// Each client has its own dummy, which isn't affected by the hits of other players.
void KillDummy::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (Tess::WHS) Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
    if (dead || hit->damage == 0) return;
    const bool isHeadshot = head_ && hit->tr == head_;
    const int damage = isHeadshot ? hit->damage * 3 / 2 : hit->damage;
    health -= damage;
    if (Tess::BCS) Tess::BCS->ShowText(transform().position() + up * 2.f, '+' + std::to_string(damage));
    if (isKicked(*hit) && anim) anim->setTrigger("Kicked");
    if (health > 0) return;
    if (isHeadshot) head_->transform().setLocalScale(Vector3(0.01f));
    Die();
}

void KillDummy::Die() {
    constexpr float lies = 10;    // seconds until the dummy stands up
    dead = true;
    if (Tess::BCS) Tess::BCS->drop(transform().position() + up);
    if (Ref<Ragdoll> body = get<Ragdoll>()) body->setRagdolled(true);
    invoke("GetUp", lies);
}

void KillDummy::GetUp() {
    dead = false;
    health = maxHealth;
    if (head_) head_->transform().setLocalScale(Vector3(1));
    if (Ref<Ragdoll> body = get<Ragdoll>()) body->setRagdolled(false);
}

}

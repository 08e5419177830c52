#include "game/player/DeadPawn.h"

#include "engine/base/Random.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Renderer.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Ragdoll.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/DressScript.h"
#include "game/world/WorldHolderScript.h"

#include <utility>

namespace tess {

void DeadPawn::describe(Describe<DeadPawn>& corpse) { corpse.method("ApplyDamage", &DeadPawn::ApplyDamage); }

void DeadPawn::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (_gibs) return;
    if (bloodType != 0) {
        if (Tess::WHS) Tess::WHS->PlayWorldSparks(hit->damagePos, hit->damageDir, SoundHitType::bullet, false);
        return;
    }
    PlayerBlood(hit->damagePos, hit->damageDir, hit->weaponType);
    if (hit->damage <= 100) return;
    _gibs = true;
    if (Tess::ASS3 && Tess::ASS3->bloodGibs) copy(Tess::ASS3->bloodGibs, transform().position());
    destroy(object());
}

Object& corpseOf(const Asset<Template>& body, const Pawn& dead, const Ref<Object>& bones) {
    Object& corpse = copy(body, dead.transform().position(), dead.transform().rotation());
    if (Ref<Object> pose = corpse.find("bones"); pose && bones) {
        Pawn::CopyTransformsRecurse(*bones, *pose);
        pose->setActive(true);    // the own avatar's bones are switched off in first person, and were copied like that
    }
    return corpse;
}

void topple(Object& corpse, std::optional<Vector3> killer) {
    constexpr float speed = 4;    // metres a second
    if (Ref<Ragdoll> figure = corpse.get<Ragdoll>()) figure->setRagdolled(true);
    Vector3 away = killer ? corpse.transform().position() - *killer : dice().inSphere();
    away.y = 0;
    const Ref<Object> chest = corpse.findBelow("Rig Spine3");
    Ref<RigidBody> body = (chest ? chest : Ref<Object>(corpse))->getBelow<RigidBody>();
    if (body && glm::length(away) > 0.01f) body->setVelocity(glm::normalize(away) * speed);
}

void loseHead(Object& corpse) {
    if (Ref<DressScript> dress = corpse.get<DressScript>()) dress->SetHead(false);
    Ref<Object> head = corpse.findBelow("Rig Head");
    if (!head) return;
    head->transform().setLocalScale(Vector3(0.01f));
    if (Tess::ASS3 && Tess::ASS3->bloodSplash) copy(Tess::ASS3->bloodSplash, head->transform().position());
}

void DieEffectScipt::describe(Describe<DieEffectScipt>& effect) {
    effect.field("startEffect", &DieEffectScipt::startEffect).field("effectLength", &DieEffectScipt::effectLength);
}

void DieEffectScipt::start() {
    startEffectTime = gameTime() + startEffect;
    renderers = object().getAllBelow<Renderer>();
    bones = object().getAllBelow<RigidBody>();
}

void DieEffectScipt::update() {
    if (gameTime() <= startEffectTime) return;
    if (!std::exchange(effectStarted, true)) {
        for (const Ref<RigidBody>& bone : bones) {
            if (!bone) continue;
            bone->setUsesGravity(false);
            bone->setVelocity(bone->velocity() + up * randomFloat(0, 0.5f));
            bone->setAngularVelocity(bone->angularVelocity() + dice().inSphere());
        }
        for (const Ref<Renderer>& renderer : renderers) {
            if (renderer) renderer->material()->shader = Shader::fading;
        }
    }
    float alpha = std::max(0.f, 1 - (gameTime() - startEffectTime) / effectLength);
    for (const Ref<Renderer>& renderer : renderers) {
        if (renderer) renderer->material()->color.a = alpha;
    }
}

void DamageIfCollision::describe(Describe<DamageIfCollision>& zone) {
    zone.field("damagePerSec", &DamageIfCollision::damagePerSec)
        .field("damageDeltaTime", &DamageIfCollision::damageDeltaTime);
}

// Only the client that runs the victim deals the damage, so that each dose counts once.
void DamageIfCollision::triggerStayed(Collider& other) {
    static const Name player = "Player";
    Object& root = other.object().root();
    if (root.tag() != player || gameTime() - lastDamageTime < damageDeltaTime) return;
    const Ref<Pawn> avatar = root.get<Pawn>();
    if (avatar && !avatar->runsHere()) return;
    auto hit = make<DamageMessage>();
    hit->damage = static_cast<int16_t>(damagePerSec * damageDeltaTime);
    hit->weaponType = WeaponType::Melee;
    hit->damagePos = root.transform().position();
    hit->damageDir = up;
    root.sendRequired("ApplyDamage", hit);
    lastDamageTime = gameTime();
}

}

#include "game/ai/monsters/ShootMonsterScript.h"

#include "engine/animation/Animator.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/weapons/WeaponScript.h"

namespace tess {

namespace {

constexpr float raisesGun = 0.6f;    // seconds between the raising of the gun and the shot, in which players can take cover

}

void ShootMonsterScript::describe(Describe<ShootMonsterScript>& shooter) {
    shooter.field("shootDeltaTime", &ShootMonsterScript::shootDeltaTime)
        .field("shootDist", &ShootMonsterScript::shootDist)
        .field("shootDamage", &ShootMonsterScript::shootDamage)
        .field("spread", &ShootMonsterScript::spread)
        .field("weaponId", &ShootMonsterScript::weaponId)
        .remote("_CreateShot", &ShootMonsterScript::_CreateShot);
}

void ShootMonsterScript::MonsterStart() {
    MonsterScript::MonsterStart();
    if (!weaponGO) return;
    weaponGO->setParent(anim->bone(Bone::rightHand).get());
    shootPointTransform = weaponGO->findBelow("ShootPoint");
    weaponGOScript = weaponGO->get<WeaponScript>();
    if (!weaponGOScript) return;
    weaponGOScript->holder = *this;
    weaponGOScript->weaponId = weaponId;
    weaponGOScript->fatalDistance = shootDist;
    weaponGOScript->accuarcy = spread;
    weaponGOScript->SetView(true);
}

void ShootMonsterScript::update() {
    MonsterScript::update();
    if (!dead) anim->setBool("Aims", isHitting == shooting);
}

bool ShootMonsterScript::hasClearShot() const {
    const Vector3 from = (shootPointTransform ? shootPointTransform->transform() : transform()).position();
    const Vector3 way = targetPlayer->transform().position() + up - from;
    return !physics::raycast(from, way, glm::length(way), GameLayerMask::solid);
}

void ShootMonsterScript::Think() {
    if (monsterBhv == idle || monsterBhv == melee || !hasPrey()) return;
    const bool shot = monsterBhv == shoot;
    monsterBhv = chase;
    if (distanceTo(*targetPlayer) > shootDist) return;
    nextThink = gameTime() + 2;
    if (!hasClearShot()) return;
    monsterBhv = shoot;
    if (!shot) lastHitTime = gameTime() + raisesGun - shootDeltaTime;
}

void ShootMonsterScript::UpdateMonsterAttack() {
    MonsterScript::UpdateMonsterAttack();
    if (monsterBhv != shoot) return;
    if (!hasPrey()) {
        monsterBhv = idle;
        return;
    }
    isHitting = shooting;
    face(targetPlayer->transform().position());
    if (gameTime() - lastHitTime <= shootDeltaTime || gameTime() < nextMoveTime || harmlessFor() > 0) return;
    lastHitTime = gameTime();
    view()->call("_CreateShot", To::all, targetPlayer->transform().position() + up);
}

void ShootMonsterScript::_CreateShot(Vector3 point, const CallInfo&) {
    if (dead) return;
    anim->setTrigger("IsFireShoot");
    if (!weaponGOScript) return;
    auto hit = hitOf(shootDamage);
    hit->weaponType = WeaponType::Bot;
    weaponGOScript->WeaponShot(WeaponScript::projectileOf(weaponId), weaponGOScript->shotAt(point), hit);
}

}

#include "game/weapons/FreezeBullet.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/player/Pawn.h"

namespace tess {

namespace {

constexpr float reach = 1000;
constexpr LayerMask everybody = 38657, withoutOwn = 38145;

}

void FreezeBullet::describe(Describe<FreezeBullet>& bullet) {
    bullet.field("sparkles", &FreezeBullet::sparkles).field("freezeTime", &FreezeBullet::freezeTime);
}

void FreezeBullet::start() {
    if (sound) CachedObject::Instantiate(sound, transform().position(), transform().rotation());
    hitDir = scattered(transform().forward(), accuarcy);
    const bool isOwn = shooter && shooter->kind == 0;
    auto hit = physics::raycast(transform().position(), hitDir, reach, isOwn ? withoutOwn : everybody);
    BulletTrace(hit ? hit->point : transform().position() + hitDir * reach);
    if (!hit) return;
    if (sparkles) CachedObject::Instantiate(sparkles, hit->point, rotationBetween(forward, hit->normal));
    const bool freezes = dm->damage != 0 && hit->collider->object().layer() != GameLayer::World;
    DoDamage(*hit->collider, hit->point, hit->normal, hit->distance, dm->damage);
    if (!freezes || !hit->collider) return;
    auto freeze = make<FreezeStruct>();
    freeze->team = dm->team;
    freeze->freezeTime = freezeTime;
    hit->collider->object().root().sendUp("Freeze", freeze);
}

}

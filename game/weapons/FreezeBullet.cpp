#include "game/weapons/FreezeBullet.h"

#include "engine/physics/Collider.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"
#include "game/rules/Pawn.h"

namespace tess {

void FreezeBullet::describe(Describe<FreezeBullet>& bullet) {
    bullet.field("sparkles", &FreezeBullet::sparkles).field("freezeTime", &FreezeBullet::freezeTime);
}

void FreezeBullet::start() {
    const std::optional<RayHit> hit = shootFar(sparkles);
    if (!hit) return;
    const bool freezes = dm->damage != 0 && hit->collider->object().layer() != GameLayer::World;
    DoDamage(*hit->collider, hit->point, hit->normal, hit->distance, dm->damage);
    if (!freezes || !hit->collider) return;
    auto freeze = make<FreezeStruct>();
    freeze->team = dm->team;
    freeze->freezeTime = freezeTime;
    hit->collider->object().root().sendUp("Freeze", freeze);
}

}

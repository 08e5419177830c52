#include "game/weapons/MeleeWeapon.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/rules/Battle.h"
#include "game/weapons/ArmedPawn.h"
#include "game/world/WorldHolderScript.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float behindTheEyes = 0.5f;
constexpr float push = 10;
constexpr LayerMask strikable = 0xffffff & ~layerBit(zoneLayer) & ~layerBit(20);    // neither zones nor dropped weapons

// The first hit that isn't the holder himself: bots' bodies are on the same layer as their victims.
std::optional<RayHit> firstBesides(const ArmedPawn& holder, const Ray& look, float reach) {
    constexpr LayerMask everybody = GameLayerMask::all | GameLayerMask::this_player;
    for (const RayHit& hit : physics::raycastAll(look.origin, look.direction, reach, everybody)) {
        if (hit.collider->object().getInParents<Pawn>().get() != &holder) return hit;
    }
    return {};
}

}

void MeleeWeapon::describe(Describe<MeleeWeapon>& weapon) { weapon.field("shootDelay", &MeleeWeapon::shootDelay); }

void MeleeWeapon::WeaponShot(const Asset<Template>&, const Shot& shot, const Asset<DamageMessage>& hit) {
    playFire();
    startRoutine(MeleeAttack(shot.target, hit));
}

Routine MeleeWeapon::MeleeAttack(Vector3 target, Asset<DamageMessage> hit) {
    playShot();
    co_await seconds(shootDelay);
    strike(target, hit);
}

MeleeWeapon::Reach MeleeWeapon::reachTo(Vector3 target) const {
    Ref<ArmedPawn> avatar = holder.as<ArmedPawn>();
    if (!avatar) {
        Vector3 way = normalized(target - transform().position());
        return {target, -way, way};
    }
    if (!avatar->isPlayedHere()) {
        const Transform& body = avatar->transform();
        return {body.position() + body.forward() * 0.6f + up, -body.forward(), body.forward()};
    }
    Ray look = avatar->getCamRay(true);
    float reach = behindTheEyes + fatalDistance;
    if (auto seen = firstBesides(*avatar, look, reach))
        return {seen->distance >= behindTheEyes ? seen->point : look.origin, seen->normal, look.direction};
    return {look.at(reach), -look.direction, look.direction};
}

void MeleeWeapon::strike(Vector3 target, const Asset<DamageMessage>& hit) {
    if (!holder) return;
    const Reach reach = reachTo(target);
    const bool hitsAll = holder->characterConf.Aoe;
    const float radius = std::max(0.2f, holder->characterConf.AoeRadius);
    std::vector<Ref<Collider>> found = physics::overlapSphere(reach.center, radius, strikable);
    std::vector<Ref<Pawn>> pawns;
    std::vector<Object*> things;
    for (const Ref<Collider>& collider : found) {
        Ref<Pawn> pawn = collider->object().getInParents<Pawn>();
        // All scenery has the same root, so a door and its wall are told apart by their own objects.
        Object& thing = pawn                          ? pawn->object()
                        : collider->object().parent() ? *collider->object().parent()
                                                      : collider->object();
        if (&thing == &holder->object() || std::find(things.begin(), things.end(), &thing) != things.end()) continue;
        things.push_back(&thing);
        hit->damagePos = reach.center;
        hit->attacker = holder;
        if (!pawn) {
            if (hit->damage != 0) collider->object().sendUp("ApplyDamage", hit);
            continue;
        }
        hit->tr = collider->owner();
        pawns.push_back(pawn);
        if (!hitsAll) break;
    }
    for (const Ref<Pawn>& pawn : pawns) {
        hit->damageDir = reach.normal;
        pawn->ApplyDamageAndForce(hit, push, reach.push);
    }
    if (!pawns.empty() || things.empty() || !Tess::WHS) return;
    Tess::WHS->PlayWorldHit(reach.center, SoundHitType::axe);
    Tess::WHS->PlayWorldSparks(reach.center, reach.normal, SoundHitType::axe, true);
}

}

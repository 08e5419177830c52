#include "game/rules/Pawn.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/CachedObject.h"
#include "game/core/GameLayer.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"

namespace tess {

void DamageMessage::describe(Describe<DamageMessage>& hit) {
    hit.field("damage", &DamageMessage::damage)
        .field("id_killer", &DamageMessage::id_killer)
        .field("weaponType", &DamageMessage::weaponType)
        .field("team", &DamageMessage::team);
}

void FreezeStruct::describe(Describe<FreezeStruct>& freeze) {
    freeze.field("team", &FreezeStruct::team).field("freezeTime", &FreezeStruct::freezeTime);
}

void Pawn::describe(Describe<Pawn>& pawn) {
    pawn.field("type", &Pawn::kind)
        .field("team", &Pawn::team)
        .field("bot", &Pawn::bot)
        .field("dead", &Pawn::dead)
        .field("bloodType", &Pawn::bloodType)
        .method("networkDestroy", &Pawn::networkDestroy);
}

Ref<NetworkView> Pawn::view() const { return get<NetworkView>(); }

bool Pawn::runsHere() const {
    Ref<NetworkView> network = view();
    return !network || network->isMine();
}

float Pawn::distanceFrom(Vector3 place) { return glm::distance(transform().position(), place); }

void Pawn::ApplyDamageAndForce(const Asset<DamageMessage>& hit, float force, Vector3 direction) {
    object().sendRequired("ApplyDamage", hit);
    startRoutine(ForceBackRigidbodies(hit->damagePos, direction, force));
}

// Pushes the ragdoll several times, because it appears a moment after the hit.
Routine Pawn::ForceBackRigidbodies(Vector3 position, Vector3 direction, float force) {
    co_await seconds(0.07f);
    for (int pass = 0; pass < 5; ++pass) {
        for (Ref<Collider> collider : physics::overlapSphere(position, 0.25f)) {
            if (!collider) continue;
            if (Ref<RigidBody> body = collider->get<RigidBody>()) body->addImpulseAt(direction * force, position);
            co_await nextFrame();
        }
    }
}

void Pawn::PlayerBlood(Vector3 position, Vector3 normal, int) {
    Ref<AssetsScript3> pack = Tess::ASS3;
    if (!pack || pack->bloodSplashFromBullets.empty()) return;
    Quaternion rotation = rotationBetween(up, normal);
    const Templates& splashes = pack->bloodSplashFromBullets;
    CachedObject::Instantiate(anyOf(splashes), position, rotation);
    if (Tess::ASS4 && !Tess::ASS4->bulletImpactSounds.empty())
        Tess::PlayClipAtPoint(Tess::ASS4->bulletImpactSounds.front(), position, 1, 0.9f + randomFloat(0, 0.15f));
    float height = position.y - transform().position().y;
    if (height > 1.1f && height < 1.8f && pack->bloodSplash) copy(pack->bloodSplash, position, rotation);
}

std::vector<Ref<Pawn>> Pawn::livingMonsters() {
    std::vector<Ref<Pawn>> living;
    for (const Ref<Object>& monster : tess::world().tagged("Monster")) {
        if (const Ref<Pawn> pawn = monster->get<Pawn>(); pawn && !pawn->dead) living.push_back(pawn);
    }
    return living;
}

void Pawn::CopyTransformsRecurse(Object& from, Object& to) {
    to.transform().setPose(from.transform().position(), from.transform().rotation());
    if (from.layer() != GameLayer::Bones) to.setActive(from.isSwitchedOn());
    if (Ref<RigidBody> body = to.get<RigidBody>()) body->sleep();
    for (Object* part : to.children()) {
        if (Ref<Object> same = from.find(part->name())) CopyTransformsRecurse(*same, *part);
    }
}

void Pawn::CopyGOState(Object& other, Object& object) {
    if (Ref<Object> same = other.find(object.name())) object.setActive(same->isSwitchedOn());
}

void Pawn::networkDestroy() {
    if (Ref<NetworkView> view = get<NetworkView>(); view && view->isMine()) realtime().destroy(object());
}

}

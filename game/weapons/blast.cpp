/*
 * Spreads one explosion over the colliders within its radius. explode first pushes bodies and
 * gathers for each victim the collider with the largest share, and only then sends the damage,
 * with the maker of the blast last. Nothing is hurt during the gathering, so the list is complete
 * before a message can change the world. Explosion::Create adds a picture to such a blast, and
 * leaveSmoke is for the end of the projectile.
 */
#include "game/weapons/blast.h"

#include "engine/graphics/ParticleSystem.h"
#include "engine/net/NetworkView.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/scene/World.h"
#include "game/core/GameLayer.h"
#include "game/core/GameUtils.h"

#include <algorithm>

namespace tess {

namespace {

// `whole` is a bare pointer, so it may be read only until the first damage message goes out.
// `nearest` is a Ref, which the sending loop can test.
struct Victim {
    Object* whole;
    Ref<Collider> nearest;
    float share;
};

// Colliders of an avatar, a monster or a device count as one victim. Each part of the scenery is a victim of its own.
Object& wholeOf(Object& part) {
    Ref<NetworkView> view = part.getInParents<NetworkView>();
    return view ? view->object() : part;
}

// The distance counts to the collider's nearest point, but the test for walls aims at the centre
// of its bounds.
float shareFor(const Collider& collider, Vector3 middle, const Blast& blast) {
    const float share = blastShare(glm::distance(collider.nearestPoint(middle), middle), blast.radius, blast.fullUntil);
    return blast.isStoppedByWalls ? GameUtils::ExplosionRaycast(middle, collider.bounds().center, share) : share;
}

void push(Collider& collider, Vector3 middle, const Blast& blast, int16_t damage) {
    Ref<RigidBody> body = collider.body();
    if (!body) return;
    // The blow doesn't depend on the damage, so it also works for a hit without any.
    if (blast.blow > 0) return body->addExplosion(blast.blow, middle, blast.radius);
    // 80 points with a push of 0.01 give an impulse of 0.8.
    const float strength = damage != 0 ? static_cast<float>(damage) * blast.push : blast.pushWithoutDamage;
    if (strength > 0) body->addImpulseAt(normalized(collider.transform().position() - middle) * strength, middle);
}

}

float blastShare(float distance, float radius, float fullUntil) {
    // The share drops at once behind the full zone instead of sloping from 1. With a radius of 4
    // and 0.8 as the limit, a victim at 3 metres gets all, and one at 3.6 metres about a tenth.
    const float way = distance / radius;
    return way <= fullUntil ? 1 : std::max(0.f, 1 - way);
}

void explode(Vector3 middle, const Blast& blast, const DamageMessage& hit) {
    std::vector<Victim> victims;
    for (const Ref<Collider>& collider : physics::overlapSphere(middle, blast.radius)) {
        // Comes before the checks below, so bodies that take no damage are pushed too, and a
        // victim with several bodies is pushed at each.
        push(*collider, middle, blast, hit.damage);
        const int layer = collider->object().layer();
        if (hit.damage == 0 || layer == GameLayer::World || layer == GameLayer::Bones) continue;
        const float share = shareFor(*collider, middle, blast);
        Object& whole = wholeOf(collider->object());
        // One entry for each whole object, or a victim would be hurt once for each of its
        // colliders.
        auto known = std::ranges::find(victims, &whole, &Victim::whole);
        if (known == victims.end())
            victims.push_back({&whole, collider, share});
        else if (share > known->share)
            *known = {&whole, collider, share};
    }
    // Hits by a dead avatar don't count, so a blast that kills its maker has to hurt the others first.
    std::ranges::partition(victims, [&](const Victim& victim) {
        // Objects without a network view can't be the maker, so they go with the others.
        const Ref<NetworkView> view = victim.whole->get<NetworkView>();
        return !view || view->id != hit.id_killer;
    });
    for (const Victim& victim : victims) {
        if (!victim.nearest) continue;    // an earlier victim's message may have destroyed this one
        // A copy for each victim, since the damage, the place and the direction differ.
        auto part = make<DamageMessage>(hit);
        part->damage = static_cast<int16_t>(static_cast<float>(hit.damage) * victim.share);
        part->damagePos = victim.nearest->bounds().center;
        // Points from the victim back to the blast.
        part->damageDir = normalized(middle - part->damagePos);
        part->tr = victim.nearest->owner();
        // The cast above drops fractions, so a small share can end at 0 and sends nothing: 5
        // points at 0.15 are 0.75.
        if (part->damage > 0) victim.nearest->object().sendUp("ApplyDamage", part);
    }
}

void Explosion::Create(Vector3 position, float radius, const Asset<DamageMessage>& hit, const Asset<Template>& picture) {
    explode(position, {.radius = radius, .fullUntil = 0.7f, .pushWithoutDamage = 1}, *hit);
    copy(picture, position).send("SetDamageParam", hit);
}

// Has to run while the projectile still exists, because its smoke would go with it.
void leaveSmoke(Object& projectile) {
    constexpr float fades = 5;    // seconds
    for (const Ref<ParticleSystem>& smoke : projectile.getAllBelow<ParticleSystem>()) {
        // Smoke on the projectile itself can't be detached from it.
        if (&smoke->object() == &projectile) continue;
        // Stopping only ends the supply; the particles in the air get the seconds above to fade.
        smoke->object().setParent(nullptr);
        smoke->stop();
        destroy(smoke->owner(), fades);
    }
}

}

/*
 * Fires one shot as several pellets, each flown by fly() in turn, and remembers those that hit so
 * that they can push bodies a moment later.
 */
#include "game/weapons/ShotgunBulletScript.h"

#include "engine/scene/Object.h"
#include "game/core/CachedObject.h"

namespace tess {

namespace {

constexpr float cone = 5;    // degrees between pellets, added to the gun's spread
constexpr float pelletPush = 10;

}

void ShotgunBulletScript::describe(Describe<ShotgunBulletScript>& shot) {
    shot.field("rounds", &ShotgunBulletScript::rounds).field("traces", &ShotgunBulletScript::traces);
}

void ShotgunBulletScript::start() {
    if (sound) CachedObject::Instantiate(sound, transform().position(), transform().rotation());
    // Whole-number division drops the rest: 100 damage over 8 pellets gives 12 each, 96 in all.
    // rounds must not be zero.
    const int each = dm->damage / rounds;
    const Vector3 aim = scattered(transform().forward(), accuarcy);
    arrived_.clear();
    for (int i = 0; i < rounds; ++i) {
        if (!traces.empty()) bulletTrace = traces[static_cast<size_t>(i) % traces.size()];
        // Cleared for each pellet, or a miss would count as the hit before it.
        hasHit_ = false;
        fly(scattered(aim, cone), each);
        if (hasHit_) arrived_.push_back({hitPos, hitDir});
    }
    if (!arrived_.empty()) invoke("ForceBackRigidbodies", 0.05f);
}

void ShotgunBulletScript::ForceBackRigidbodies() {
    for (const Pellet& pellet : arrived_) push(pellet.point, pellet.direction * pelletPush);
}

}

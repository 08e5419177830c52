#include "game/weapons/MinaScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/scene/Object.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/referee/delays.h"
#include "game/rules/Battle.h"
#include "game/rules/Pawn.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/blast.h"

namespace tess {

void MinaScript::describe(Describe<MinaScript>& mine) {
    mine.field("activationTime", &MinaScript::activationTime)
        .field("explosionRadius", &MinaScript::explosionRadius)
        .field("damage", &MinaScript::damage)
        .field("explosion", &MinaScript::explosion)
        .method("ApplyDamage", &MinaScript::ApplyDamage);
}

void MinaScript::created() {
    PlacedDevice::created();
    activeStartTime = gameTime() + activationTime - late();
}

Hazard::Harm MinaScript::harm() const {
    return {.cause = WeaponType::LandMine,
            .damage = damage,
            .reach = explosionRadius,
            .armedIn = wasReached_ ? 0 : activeStartTime - gameTime()};
}

void MinaScript::triggerEntered(Collider& other) {
    if (gameTime() < activeStartTime) return;
    const Ref<Pawn> pawn = pawnOf(other);
    if (!pawn || pawn->dead || !pawn->runsHere() || !isFoe(*pawn)) return;
    const bool isAvatar = static_cast<bool>(pawn.as<ArmedPawn>());
    if (isAvatar && Tess::BCS && Tess::BCS->gameMode == GameMode::cooperative) return;
    StartExplosion();
}

// Bullets don't set a mine off; its neighbours do.
void MinaScript::ApplyDamage(const Asset<DamageMessage>& hit) {
    if (hit->weaponType == WeaponType::LandMine) StartExplosion();
}

// All clients note it, so they know why a neighbour goes off that isn't armed yet.
void MinaScript::reachNeighbours() const {
    constexpr float body = 1;    // metres
    for (const Ref<MinaScript>& other : world().all<MinaScript>()) {
        const float distance = glm::distance(other->transform().position(), transform().position());
        if (distance < explosionRadius + body) other->wasReached_ = true;
    }
}

void MinaScript::goOff() {
    if (harm().armedIn < delays::usualPause) reachNeighbours();
    const Vector3 middle = transform().position() + up * 0.2f;    // above the ground, which would count as cover
    explode(middle, {.radius = explosionRadius}, hitOf(WeaponType::LandMine, damage));
    show(explosion);
    remove();
}

}

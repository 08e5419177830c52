#include "game/weapons/TNTScript.h"

#include "engine/scene/Object.h"
#include "game/weapons/blast.h"

#include <utility>

namespace tess {

void TNTScript::describe(Describe<TNTScript>& charge) {
    charge.field("explosionTime", &TNTScript::explosionTime)
        .field("explosionRadius", &TNTScript::explosionRadius)
        .field("damage", &TNTScript::damage)
        .field("explosion", &TNTScript::explosion)
        .field("lamp", &TNTScript::lamp)
        .remote("_DoExplosion", &TNTScript::_DoExplosion);
}

void TNTScript::created() {
    PlacedDevice::created();
    timeToExplosion = gameTime() + explosionTime - late();
}

Hazard::Harm TNTScript::harm() const {
    return {
        .cause = WeaponType::Grenade, .damage = damage, .reach = explosionRadius, .armedIn = timeToExplosion - gameTime()};
}

void TNTScript::update() {
    blink();
    if (runsHere() && gameTime() > timeToExplosion && !hasExploded_) DoExplosion();
}

// Blinks twice a second at first, twelve times at the end.
void TNTScript::blink() {
    if (!lamp) return;
    const float gone = clamp01(1 - (timeToExplosion - gameTime()) / explosionTime) * explosionTime;
    const float blinks = 2 * gone + 5 * gone * gone / explosionTime;
    lamp->setActive(blinks - std::floor(blinks) < 0.5f);
}

void TNTScript::DoExplosion() { view().call("_DoExplosion", To::all); }

void TNTScript::_DoExplosion(const CallInfo&) {
    if (std::exchange(hasExploded_, true)) return;
    explode(transform().position() + up * 0.2f, {.radius = explosionRadius}, hitOf(WeaponType::Grenade, damage));
    show(explosion);
    remove();
}

}

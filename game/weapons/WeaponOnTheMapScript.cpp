#include "game/weapons/WeaponOnTheMapScript.h"

#include "engine/scene/Object.h"

#include <cmath>
#include <numbers>

namespace tess {

void WeaponOnTheMapScript::describe(Describe<WeaponOnTheMapScript>& weapon) {
    weapon.field("height", &WeaponOnTheMapScript::height)
        .field("flyingHeightAmp", &WeaponOnTheMapScript::flyingHeightAmp)
        .field("flyingHeightPeriod", &WeaponOnTheMapScript::flyingHeightPeriod)
        .field("flyingRotationSpeed", &WeaponOnTheMapScript::flyingRotationSpeed);
}

void WeaponOnTheMapScript::update() {
    const float wave = std::sin(2 * std::numbers::pi_v<float> * gameTime() / flyingHeightPeriod);
    transform().setLocalPosition({0, height + flyingHeightAmp * wave, 0});
    transform().turn({0, flyingRotationSpeed * frameTime(), 0});
}

}

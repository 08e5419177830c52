#pragma once

#include <array>
#include <memory>

namespace tess {

// What a character and its cards make of a pawn. Copies share one table of values, so a running skill changes all of them.
struct CharacterConfic {
    static constexpr size_t valueCount = 25;
    using Values = std::array<float, valueCount>;    // by CardsParamObj::TypeBuffs

    float ammo = 0, weaponAccuracy = 0, deltaShot = 0, deltaShotMelee = 0, damage = 0, damageMelee = 0;
    float speed = 0, health = 0, jump = 0, jumpTime = 0, AoeRadius = 0;
    bool Aoe = false;
    float chanceInfection = 0;
    std::shared_ptr<Values> value;

    // 0 for what has not been settled yet.
    template<class Kind>
    float operator[](Kind kind) const {
        size_t index = static_cast<size_t>(kind);
        return value && index < valueCount ? (*value)[index] : 0;
    }
};

}

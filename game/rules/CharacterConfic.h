#pragma once

#include <array>
#include <memory>

namespace tess {

// The values that a pawn gets from its character and cards. Copies share one table, so a running skill changes all of them.
struct CharacterConfic {
    static constexpr size_t valueCount = 25;
    using Values = std::array<float, valueCount>;    // by CardsParamObj::TypeBuffs

    float ammo = 0, weaponAccuracy = 0, deltaShot = 0, deltaShotMelee = 0, damage = 0, damageMelee = 0;
    float speed = 0, health = 0, jump = 0, jumpTime = 0, AoeRadius = 0;
    bool Aoe = false;
    float chanceInfection = 0;
    std::shared_ptr<Values> value;

    // Returns 0 for a value that isn't set yet.
    template<class Kind>
    float operator[](Kind kind) const {
        size_t index = static_cast<size_t>(kind);
        return value && index < valueCount ? (*value)[index] : 0;
    }
};

}

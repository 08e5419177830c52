#pragma once

#include "game/weapons/WeaponScript.h"

namespace tess {

// A melee weapon. Its blow hits things in front of the holder.
class MeleeWeapon : public WeaponScript {
    COMPONENT(MeleeWeapon, WeaponScript)

public:
    float shootDelay = 0;    // seconds from the swing to the hit

    void WeaponShot(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) override;

private:
    Routine MeleeAttack(Vector3 target, Asset<DamageMessage> hit);
    void strike(Vector3 target, const Asset<DamageMessage>& hit);

    struct Reach {
        Vector3 center{0}, normal{0}, push{0};
    };
    Reach reachTo(Vector3 target) const;
};

}

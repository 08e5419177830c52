#pragma once

#include "game/weapons/WeaponScript.h"

namespace tess {

// A launcher whose projectile is the same one for all players. The client that runs its holder makes it; the others see it
// through the network.
class GrenadeWeapon : public WeaponScript {
    COMPONENT(GrenadeWeapon, WeaponScript)

public:
    void CreateBullet(const Asset<Template>& projectile, Vector3 from, Vector3 target,
                      const Asset<DamageMessage>& hit) override;

protected:
    Ref<Object> launch(const Asset<Template>& projectile, Vector3 from, Vector3 target, const Asset<DamageMessage>& hit);
};

// It fires again when its last missile is gone.
class PTURSWeapon : public GrenadeWeapon {
    COMPONENT(PTURSWeapon, GrenadeWeapon)

public:
    Ref<Object> bullet;    // the missile in flight

    bool canShoot() const override { return !bullet; }
    void CreateBullet(const Asset<Template>& projectile, Vector3 from, Vector3 target,
                      const Asset<DamageMessage>& hit) override;
};

// The loaded rocket can be seen in its tube.
class WeaponRPGScript : public WeaponScript {
    COMPONENT(WeaponRPGScript, WeaponScript)

public:
    void WeaponShot(const Asset<Template>& projectile, Vector3 target, const Asset<DamageMessage>& hit) override;
    void ReRocket() { showRocket(true); }

private:
    void showRocket(bool on);
};

}

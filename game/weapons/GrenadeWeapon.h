#pragma once

#include "game/weapons/WeaponScript.h"

namespace tess {

// A launcher with a networked projectile. The client that runs the shooter makes the projectile; all others get it
// through the network.
class GrenadeWeapon : public WeaponScript {
    COMPONENT(GrenadeWeapon, WeaponScript)

public:
    void CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) override;

protected:
    Ref<Object> launch(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit);
};

// A launcher that fires again only when its last missile is gone.
class PTURSWeapon : public GrenadeWeapon {
    COMPONENT(PTURSWeapon, GrenadeWeapon)

public:
    Ref<Object> bullet;    // the missile in flight

    bool canShoot() const override { return !bullet; }
    void CreateBullet(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) override;
};

// A rocket launcher. It shows the loaded rocket in its tube.
class WeaponRPGScript : public WeaponScript {
    COMPONENT(WeaponRPGScript, WeaponScript)

public:
    void WeaponShot(const Asset<Template>& projectile, const Shot& shot, const Asset<DamageMessage>& hit) override;
    void ReRocket() { showRocket(true); }

private:
    void showRocket(bool on);
};

}

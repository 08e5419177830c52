#pragma once

#include "game/weapons/PlacedDevice.h"

#include <set>

namespace tess {

class Animator;

// A trap that snaps when a foe steps into it. It hurts and holds everybody near, and then lies ready again or is gone. It
// can be shot to pieces. Each client damages the pawns that it runs.
class TrapScript : public PlacedDevice {
    COMPONENT(TrapScript, PlacedDevice)

public:
    float activationTime = 5;     // seconds until it is armed
    float pickpickTime = 1.5f;    // from the step to the snap
    float reloadTime = 1;         // from the snap until it is gone or ready; as long it holds its victims
    float damage = 60, damageRadius = 2;
    bool freez = false, once = true;
    int16_t health = 150;

    void ApplyDamage(const Asset<DamageMessage>& hit);
    void DoExplosion();
    void DestroyAfterDamage();

protected:
    void goOff() override;
    void start() override;
    void triggerEntered(Collider& other) override;

private:
    void hurt(Object& victim);
    void _Reload(const CallInfo& info);
    void _ApplyDamage(int16_t damage, int killer, int16_t weaponType, const CallInfo& info);

    float activeStartTime = 0;
    std::vector<Ref<Object>> rootObjects;    // victims of this trap, each hurt once
};

}

#pragma once

#include "game/weapons/WeaponScript.h"

namespace tess {

class PlayerScript;

// The bomb in its carrier's hands. He plants it by holding the trigger where the rules allow it, and has to begin anew when
// he lets go or walks away.
class WeaponBomb : public WeaponScript {
    COMPONENT(WeaponBomb, WeaponScript)

public:
    float reloadTime = 5;    // seconds that it takes
    std::string prefabName = "Assets26/BombDrop";

    void WeaponShot(const Asset<Template>&, Vector3, const Asset<DamageMessage>&) override {}
    void PrimaryAttack(int weapon, Vector3 target, const Asset<DamageMessage>& hit) override;
    void layDown(Vector3 place, const Value& data = {}) const;    // with what a BombScript reads

protected:
    void update() override;

private:
    bool canPlant(Vector3 place) const;
    void plant(PlayerScript& carrier);

    bool _init = false;    // it is being planted
    float rechargingWeaponStart = 0;
    Vector3 _initialPos{0};
};

}

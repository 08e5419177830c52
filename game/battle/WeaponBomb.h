#pragma once

#include "game/weapons/WeaponScript.h"

namespace tess {

class PlayerScript;

// The bomb in its carrier's hands. The player plants the bomb by holding the trigger where the rules allow it. When he
// releases the trigger or walks away, he must start again.
class WeaponBomb : public WeaponScript {
    COMPONENT(WeaponBomb, WeaponScript)

public:
    static constexpr float plantingTime = 5;    // seconds
    float reloadTime = plantingTime;
    std::string prefabName = "Assets26/BombDrop";

    void WeaponShot(const Asset<Template>&, const Shot&, const Asset<DamageMessage>&) override {}
    void PrimaryAttack(const Shot& shot, const Asset<DamageMessage>& hit) override;
    void layDown(Vector3 place, const Value& data = {}) const;    // `data` is read by BombScript

protected:
    void update() override;

private:
    bool canPlant(Vector3 place) const;
    void plant(PlayerScript& carrier);
    void refuse(const std::string& why) const;

    bool _init = false;    // the player is planting the bomb
    float rechargingWeaponStart = 0;
    Vector3 _initialPos{0};
};

}

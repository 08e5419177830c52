#pragma once

#include "game/ai/monsters/MonsterScript.h"

namespace tess {

class WeaponScript;

// A monster with a gun. It stops when it sees its prey, raises the gun, and shoots.
class ShootMonsterScript : public MonsterScript {
    COMPONENT(ShootMonsterScript, MonsterScript)

public:
    float shootDeltaTime = 0.5f;                              // seconds
    float shootDist = 25, shootDamage = 12, spread = 2.5f;    // metres, degrees
    int weaponId = 18;
    Harm harm() const override {
        return {WeaponType::Bot, std::max(hitDamage, shootDamage),
                shootDist,       std::min(hitDeltaTime, shootDeltaTime),
                false,           runSpeed,
                harmlessFor()};
    }

protected:
    void MonsterStart() override;
    void update() override;
    void UpdateMonsterAttack() override;
    void Think() override;

private:
    bool hasClearShot() const;
    void _CreateShot(Vector3 point, const CallInfo& info);
    Ref<WeaponScript> weaponGOScript;
    Ref<Object> shootPointTransform;
};

}

#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

#include <map>

namespace tess {

class ArmedPawn;

// Poison around an avatar, made by a card. Each client deals the damage to the avatars that it runs.
class AttachedDangerZone : public Component {
    COMPONENT(AttachedDangerZone, Component)

public:
    float delay = 1;        // seconds between two doses for the same avatar
    int16_t damage = 8;     // damage of a dose
    bool slowMo = false;    // also slows its victims down
    int killer_ID = 0;      // network id of the avatar that carries it
    int16_t weaponType = WeaponType::Grenade;

    void PlayPartical(int type);    // 0: hides the smoke, for the carrier's own player

protected:
    void start() override;
    void lateUpdate() override;
    void triggerStayed(Collider& other) override;

private:
    bool hurts(const ArmedPawn& avatar) const;
    Vector3 place_{0};                  // where the living carrier was last
    std::map<int, float> nextDamage;    // game time of the next dose, by the victim's network id
};

}

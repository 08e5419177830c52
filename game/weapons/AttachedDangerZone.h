#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

#include <map>

namespace tess {

class ArmedPawn;

// The poison around an avatar with the card for it. Each client hurts whom it runs, and counts the time for each of them.
class AttachedDangerZone : public Component {
    COMPONENT(AttachedDangerZone, Component)

public:
    float delay = 1;          // seconds between two doses for the same avatar
    int16_t damage = 8;       // of a dose
    bool slowMo = false;      // slows down, too
    int killer_ID = 0;        // network id of the avatar that carries it
    int16_t weaponType = WeaponType::Grenade;

    void PlayPartical(int type);    // 0: nobody wants to stand in his own smoke

protected:
    void triggerStayed(Collider& other) override;

private:
    bool hurts(const ArmedPawn& avatar) const;
    std::map<int, float> nextDamage;    // game time, by network id
};

}

#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

#include <map>

namespace tess {

// A cloud that damages pawns inside it at regular intervals. It comes from a grenade, surrounds an avatar, or is part of a
// map. Each client damages the pawns that it runs.
class GasDamageScript : public Component {
    COMPONENT(GasDamageScript, Component)

public:
    float delay = 1;            // seconds between two doses for the same pawn
    int damage = 10;            // damage of a dose; radiation heals zombies by the same amount
    bool radiation = false;     // heals zombies
    bool slowMo = false;        // also slows pawns down
    bool notDestroy = false;    // stays on the map between two rounds
    float timeAction = -1;      // seconds until it is gone; −1: never
    int team = -1;              // the cloud spares this team
    int killer_ID = 0;
    int16_t weaponType = WeaponType::Grenade;

    void SetDamageParam(const Asset<DamageMessage>& source);    // from the grenade that made the cloud

protected:
    void start() override;
    void triggerStayed(Collider& other) override;

private:
    void treat(Pawn& pawn);
    std::map<int, float> nextDamage;    // game time, by network id
};

}

#pragma once

#include "engine/scene/Component.h"
#include "game/rules/DamageMessage.h"

#include <map>

namespace tess {

// A cloud that hurts those who stay in it, dose by dose: left by a grenade, worn by an avatar, or part of a map. Each client
// gives the doses to whom it runs.
class GasDamageScript : public Component {
    COMPONENT(GasDamageScript, Component)

public:
    float delay = 1;            // seconds between two doses for the same pawn
    int damage = 10;            // of a dose; radiation heals zombies by as much
    bool radiation = false;     // heals zombies
    bool slowMo = false;        // slows down, too
    bool notDestroy = false;    // stays on the map between two rounds
    float timeAction = -1;      // seconds until it is gone; −1: never
    int team = -1;              // spared by it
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

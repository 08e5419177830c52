#pragma once

#include "engine/net/Connection.h"
#include "game/player/Follower.h"
#include "game/referee/Firing.h"
#include "game/referee/ShotReferee.h"
#include "game/referee/Victim.h"

#include <functional>
#include <string>

namespace tess {

class PlayerScript;
class WeaponParamsObj;
struct Attack;

// Judges what an avatar does with the weapons in its hands. The referees get the weapon's data from the catalogue, and the
// walls from the map. An empty objection means that an honest client can have sent the hit. Each answer counts for the next
// ones, so a hit is judged once.
struct Shooter {
    PlayerScript& avatar;
    Follower& trail;
    Firing& firing;
    double now = steadyTime(), late = trail.late(now);

    std::string objectionTo(const Attack& attack, const Victim& victim) const;
    bool takeLaunch(const std::string& projectile) const;          // a grenade, a shell, a rocket or a missile, once more
    bool takeFreeze(const Victim& victim, float seconds) const;    // with any of its weapons

private:
    bool hasHeld(int weapon) const;
    bool isSomewhere() const;
    Rate rateOf(const WeaponParamsObj& weapon) const;
    ShotReferee refereeOf(const Victim& victim) const;
    std::string objectionToWays(const Victim& victim, const std::function<std::string(const ShotReferee&)>& find) const;
    std::string objectionToRate(const WeaponParamsObj& weapon, const Victim& victim) const;
    std::string objectionToWall(const WeaponParamsObj& weapon, const Victim& victim, int damage) const;
    std::string objectionToBlast(const WeaponParamsObj& weapon, const std::string& projectile, const Victim& victim) const;
    std::string objectionToLateRocket(const WeaponParamsObj& weapon, float radius, const Victim& victim) const;
};

}

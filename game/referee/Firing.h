#pragma once

#include "engine/base/Allowance.h"
#include "game/referee/Pace.h"

#include <functional>
#include <map>
#include <string>

namespace tess {

// The record of an avatar's weapons on another client: which ones the avatar has held, and how often they have hit. All times are in
// seconds. `late` is the delay of the line, and `pause` the shortest time between two actions.
class Firing {
public:
    void hold(int weapon, double now) { heldUntil_[weapon] = now; }
    bool hasHeld(int weapon, double now, double late) const;
    bool isUnknown() const { return heldUntil_.empty() || heldUntil_.rbegin()->first < 0; }    // no weapon was seen yet

    // Each counts an action, and is false if the last ones were too recent.
    bool hit(int victim, double pause, double now, double late);    // by network id; 0 for bullets, which hit only one
    bool launch(const std::string& projectile, double pause, double saved, double now, double late);
    bool freeze(double pause, double now, double late);

    // On bad lines, a few honest hits seem to go through a wall. So one counts in half a minute, unless it would kill.
    bool isSpared(int damage, int health, double now) { return damage < health && doubtful_.take(1, now); }

    // The objection to a victim behind a wall. Many rays find it, so it holds for a moment.
    const std::string& wallBefore(int victim, double now, const std::function<std::string()>& find);

private:
    struct Wall {
        double until = 0;
        std::string objection;
    };
    std::map<int, double> heldUntil_;         // until when each weapon counts as held
    std::map<int, Pace> hits_;                // by the victim
    std::map<std::string, Pace> launches_;    // by the projectile
    Pace freezes_{3};                         // of all victims together
    Allowance doubtful_{1.0 / 30, 1};
    std::map<int, Wall> walls_;    // by the victim
};

// How often each hazard has hurt a victim: mines, turrets, monsters and the like.
class Harms {
public:
    // False if the hazard, by its network id, can't hurt again yet. With no pause it bursts, which hurts once. A victim in a hiding
    // place or a vehicle is hit twice, since that passes its own hit on.
    bool take(int hazard, double pause, bool isCovered, double now, double late);

private:
    struct Bursts {
        int count = 0;
        double last = 0;
    };
    std::map<int, Pace> paces_;
    std::map<int, Bursts> bursts_;
};

}

#pragma once

#include "engine/base/Allowance.h"
#include "game/referee/Pace.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace tess {

// How fast a weapon fires at most, in seconds.
struct Rate {
    double pause = 0;               // between two shots
    double reload = 0, clip = 0;    // the share that each shot has in a reload, and a whole one; 0 without reloads
};

// The record of an avatar's weapons on another client: which ones the avatar has held, and how often they have hit. All times are in
// seconds. `late` is the delay of the line, and `pause` the shortest time between two actions.
class Firing {
public:
    void hold(int weapon, double now) { heldUntil_[weapon] = now; }
    bool hasHeld(int weapon, double now, double late) const;
    void live(float birth, bool isZombie, double now);    // as the avatar does now
    bool hasTurned(double now, double late) const;        // to the zombies or back, while its last throw was on its way
    bool isUnknown() const { return heldUntil_.empty() || heldUntil_.rbegin()->first < 0; }    // no weapon was seen yet

    // Each counts an action, and is false if the last ones were too recent.
    // `victim`: network id; 0 for bullets, which hit only one. `share`: of a shot, which can bring several hits.
    bool hit(int victim, int weapon, const Rate& rate, double share, double now, double late);
    bool shoot(int weapon, const std::string& projectile, const Rate& rate, double now, double late);
    bool launch(const std::string& projectile, double pause, double saved, double now, double late);
    bool freeze(double pause, double now, double late);

    // On bad lines, a few honest hits seem to go through a wall. So one counts in half a minute, unless it would kill.
    bool forgiveWall(int damage, int health, double now) { return damage < health && doubtful_.take(1, now); }

    // The avatar's client may hear late of the others while its own messages arrive in time. So now and then, for a moment, it may aim
    // at copies that stand where their avatars were some seconds ago.
    bool forgiveLateView(double now);

    // The objection to a victim behind a wall. Many rays find it, so it holds for a moment.
    const std::string& wallBefore(int victim, double now, const std::function<std::string()>& find);

private:
    struct Wall {
        double until = 0;
        std::string objection;
    };
    struct Clips {
        Pace pace;
        std::set<int> weapons = {};    // that have brought their first clip
    };
    bool takeRound(int victim, int weapon, const Rate& rate, double share, double now, double late);

    float birth_ = 0;    // game time
    bool isZombie_ = false;
    double turnedAt_ = -100;
    std::map<int, double> heldUntil_;         // until when each weapon counts as held
    std::map<int, Pace> hits_;                // by the victim
    std::map<std::string, Pace> launches_;    // by the projectile
    std::map<int, Clips> clips_;              // by the victim
    Pace freezes_{3};                         // of all victims together
    Allowance doubtful_{1.0 / 30, 1};
    double blindSince_ = -100;
    std::map<int, Wall> walls_;    // by the victim
};

// How often hazards have hurt a victim: mines, turrets, monsters and the like, by their network ids.
class Harms {
public:
    // False if the hazard can't hurt again yet.
    bool take(int hazard, double pause, double now, double late);

    // Each of a member's mines bursts once, and a burst can set off others. They are gone before all hits have arrived, so the hits
    // are counted together. A victim in a hiding place or a vehicle is hit twice by each, since that passes its own hit on.
    bool takeBurst(int member, const std::set<int>& hazards, bool isCovered, double now);

private:
    struct Bursts {
        std::set<int> hazards;    // that may have hurt the victim
        size_t hits = 0;
        double last = 0;
    };
    std::map<int, Pace> paces_;
    std::map<int, Bursts> bursts_;
};

}

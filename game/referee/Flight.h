#pragma once

#include "game/referee/Way.h"

#include <map>
#include <memory>
#include <optional>

namespace tess {

// The values that all projectiles of a kind have in common.
struct ProjectileKind {
    float radius = 0;                // metres, of the blast
    bool isStoppedByWalls = true;    // the blast
    bool doesDamage = true;          // false for flashes and gas
    bool leavesCloud = false;        // of gas, which works after the burst
    float fastest = 40;              // metres a second, when it leaves the hand or the launcher
    double lasts = 15;               // seconds until it bursts by itself
};

// A grenade, a shell, a rocket or a missile of another member, as this client has seen it fly. Hits in its name must fit its way.
class Flight : public ProjectileKind {
public:
    int member = 0;            // number of the player who has let it fly
    std::string projectile;    // name of its template
    bool isThrown = false;     // by hand; others are fired with a weapon
    Vector3 velocity{0};       // of a rocket, which each client flies by itself; others have none here

    Way way;

    // Takes the last step of its way, where its owner lets it burst. False if it has burst before, or can't have flown there.
    bool burst(const Way::Step& end, const Sight& isFree);
    const std::optional<Vector3>& middle() const { return middle_; }
    const std::string& objection() const { return objection_; }    // to hits in its name, until a burst counts

    // A blast hurts each victim once, and one in a hiding place twice, since the place passes its own hit on.
    bool hurts(int victim, bool isHidden) { return ++hits_[victim] <= (isHidden ? 2 : 1); }

private:
    std::string objectionTo(const Way::Step& end) const;
    std::string objectionToWay(const Sight& isFree) const;

    std::string objection_ = "it hasn't burst yet";
    std::optional<Vector3> middle_;
    std::map<int, int> hits_;    // by the network id of the victim
};

// The flights of the last seconds.
class Flights {
public:
    std::shared_ptr<Flight> begin(Flight flight);
    std::vector<std::shared_ptr<Flight>> of(int member, double now);
    void pushedBy(const Flight& burst);    // the same member's grenades near it

private:
    std::vector<std::shared_ptr<Flight>> all_;
};

}

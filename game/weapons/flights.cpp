/*
 * Records the ways of projectiles, so that hits can later be compared with what this client saw. A
 * networked projectile calls begin once, follow in each frame and burst at its end; a rocket that
 * each client flies by itself starts with beginRocket. Both enter their Flight in the common list
 * from flights(), which the judging of hits reads. A projectile that nobody can have thrown is
 * switched off and gets no Flight.
 */
#include "game/weapons/flights.h"

#include "engine/base/Clock.h"
#include "engine/net/Realtime.h"
#include "game/core/GameUtils.h"
#include "game/referee/delays.h"
#include "game/server/InventoryScript.h"
#include "game/weapons/ArmedPawn.h"
#include "game/weapons/NetGrenadeScript.h"
#include "game/weapons/NetRocketScript.h"
#include "game/weapons/NetworkBody.h"
#include "game/weapons/RocketScript.h"
#include "game/weapons/WeaponScript.h"
#include "game/weapons/attacks.h"

namespace tess {

namespace {

// 0 stands for a view without a player.
int numberOf(const NetworkView& view) {
    const Ref<NetworkPlayer> member = view.player();
    return member ? member->number() : 0;
}

// The simulated copy is still on its way to the place of the last record.
Vector3 toldPlaceOf(const Component& projectile) {
    const Ref<NetworkBody> body = projectile.get<NetworkBody>();
    // Own projectiles, and those without a body, are where their transform says.
    return body && !projectile.get<NetworkView>()->isMine() ? body->told() : projectile.transform().position();
}

}

// Created at the first call and never destroyed, so it can still be used while the program ends.
Flights& flights() {
    static auto& all = *new Flights;
    return all;
}

// Copies bear the name of their template with an addition.
std::string templateNameOf(const Component& thing) {
    const std::string name = thing.object().name();
    // "Shell(Clone)" gives "Shell". A name without a bracket stays whole, because find then
    // returns npos.
    return name.substr(0, name.find('('));
}

std::string projectileInFlight(int weapon) {
    const Asset<Template> shot = WeaponScript::projectileOf(weapon);
    if (!shot) return "";
    const Object& root = shot->root();
    // This one only stands in for a networked rocket, so the name comes from there and not from
    // the template.
    if (const Ref<RocketPTURS> stub = root.get<RocketPTURS>()) return stub->netRocketName;
    const bool flies = root.get<RocketScript>() || root.get<NetGrenadeScript>() || root.get<NetRocketScript>();
    return flies ? root.name() : "";
}

std::vector<int> launchersOf(const std::string& projectile) {
    std::vector<int> launchers;
    // Stops at the first number without a weapon, so the numbers have to run from 0 without gaps.
    for (int weapon = 0; InventoryScript::findWeapon(weapon); ++weapon) {
        if (projectileInFlight(weapon) == projectile) launchers.push_back(weapon);
    }
    return launchers;
}

// `kind` tells how this sort of projectile behaves. The thrower stays empty for an own projectile
// and for one that was here first, as neither needs a check.
void FollowedFlight::begin(const Component& projectile, const ProjectileKind& kind) {
    const NetworkView& view = *projectile.get<NetworkView>();
    const std::string name = templateNameOf(projectile);
    if (!view.isMine() && !view.wasHereFirst()) {
        thrower_ = bringerOf(view, name, kind.leavesCloud);
        // flight_ stays empty here, so follow does nothing afterwards and burst returns false.
        if (!thrower_) return projectile.object().setActive(false);    // or a member could fill others' view with missiles
        side_ = thrower_->team;
    }
    Flight flight;
    // Fills only the base part of the Flight; the fields below are its own.
    static_cast<ProjectileKind&>(flight) = kind;
    flight.member = numberOf(view);
    flight.projectile = name;
    // If no weapon fires it, it comes from the hand. objectionToBlast picks thrown flights by
    // this.
    flight.isThrown = launchersOf(name).empty();
    // After a jump the Flight is kept here alone and doesn't enter the common list; follow and
    // burst treat it as usual.
    if (thrower_ && thrower_->hasJumped()) jumper_ = thrower_;
    // No hit can refer to the gas grenade of an avatar that has jumped.
    flight_ = jumper_ ? std::make_shared<Flight>(std::move(flight)) : flights().begin(std::move(flight));
    // Gives the way its first point at once, so a burst in the same frame has something to start
    // from.
    follow(projectile);
}

// An unknown thrower gets the longest silence as his delay.
Way::Step FollowedFlight::stepTo(Vector3 place) const {
    return {steadyTime(), place, thrower_ ? thrower_->lateness() : delays::longestSilence};
}

void FollowedFlight::follow(const Component& projectile) {
    if (flight_) flight_->way.add(stepTo(toldPlaceOf(projectile)));
}

// Adds the latest known place before the burst is judged, so the way reaches as far as possible.
// Only an accepted burst is passed on to flights().
bool FollowedFlight::burst(const Component& projectile, Vector3 place) {
    follow(projectile);
    if (!flight_ || !flight_->burst(stepTo(place), isFreeOfCubes)) return false;
    flights().pushedBy(*flight_);
    return true;
}

std::shared_ptr<Flight> beginRocket(const Component& rocket, int shooter, float radius, Vector3 velocity) {
    const Ref<NetworkView> view = realtime().view(shooter);
    const std::string name = templateNameOf(rocket);
    const Ref<ArmedPawn> other = view && !view->isMine() ? view->get<ArmedPawn>() : nullptr;
    // Asked only for other members' avatars. A refused launch leaves no Flight, so the caller has
    // to expect none.
    if (other && !other->takeLaunch(name)) return nullptr;
    Flight flight;
    flight.member = view ? numberOf(*view) : 0;
    flight.projectile = name;
    flight.radius = radius;
    flight.velocity = velocity;
    // The way begins where the rocket is now; later points are up to the holder of the Flight.
    flight.way.add({steadyTime(), rocket.transform().position()});
    return flights().begin(std::move(flight));
}

}

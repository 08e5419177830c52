#pragma once

#include "engine/scene/Component.h"
#include "game/referee/Flight.h"

#include <optional>

namespace tess {

class ArmedPawn;

Flights& flights();    // of all members, as this client has seen them

std::string templateNameOf(const Component& thing);

// The template of the grenade, shell, rocket or missile that a shot with this weapon lets fly; empty for bullets and blows.
std::string projectileInFlight(int weapon);
std::vector<int> launchersOf(const std::string& projectile);    // weapons; none: an avatar throws it

// Follows a networked projectile. Another member can create one anywhere, and nobody sees or hears such a projectile.
class FollowedFlight {
public:
    void begin(const Component& projectile, const ProjectileKind& kind);
    void follow(const Component& projectile);                  // in each frame
    bool burst(const Component& projectile, Vector3 place);    // false if that can't be
    std::optional<int> side() const { return side_; }    // of its thrower when he let it fly, as this client has seen it
    const Ref<ArmedPawn>& jumper() const { return jumper_; }

private:
    Way::Step stepTo(Vector3 place) const;

    std::shared_ptr<Flight> flight_;
    std::optional<int> side_;
    Ref<ArmedPawn> thrower_;    // none for a projectile that was in the air before this client came
    Ref<ArmedPawn> jumper_;     // the same, if he had jumped across the map right before the throw; else none
};

// Follows a rocket of its own on each client. None if its shooter can't have fired one more.
std::shared_ptr<Flight> beginRocket(const Component& rocket, int shooter, float radius, Vector3 velocity);

}

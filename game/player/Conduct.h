#pragma once

#include "engine/base/Allowance.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"
#include "game/player/Shooter.h"

namespace tess {

class Pawn;
class PlacedDevice;

// True if the avatar may have been that near to the place (metres) while a request and its answer were under way.
bool wasNear(const PlayerScript& avatar, Vector3 place, float reach);

// The recent actions of the avatar on the same object, as this client has seen them: the Follower knows its way, and Firing its
// weapons. With them, a Shooter asks the referees (game/referee) whether a hit is possible. A victim's client ignores impossible hits.
class Conduct : public Component, public Streamed {
    COMPONENT(Conduct, Component)

public:
    // True if this avatar can have taken this hit. Refusals are logged, at most once a second.
    bool canBe(const Attack& attack, const CallInfo& info);
    // The same for a monster or a vehicle, if an avatar has hit it.
    static bool canBe(const NetworkView& thing, const Attack& attack, const CallInfo& info);
    // The same for a device, which only foes of its placer can destroy.
    static bool canBe(const PlacedDevice& device, const Attack& attack, const CallInfo& info);
    // A pawn's own client may freeze it (traps, bursts). Any other sender needs an avatar with a freezing weapon.
    static bool mayFreeze(const Pawn& victim, float seconds, const CallInfo& info);

    // The avatar lets a grenade, a shell or a missile fly. False if it can't have thrown so many, or has no such launcher.
    bool takeLaunch(const std::string& projectile);
    double lateness() const;    // seconds by which its client's line may delay messages now
    void wasMoved();            // by a call, between two records

    bool hasJumped();    // as in Way, or to a place where no avatar can stay; such an avatar takes and hurts nothing
    bool isNew() const { return trail_.isNew(steadyTime()); }    // this client has known the avatar for some seconds only
    bool isOutOfReach() const { return trail_.isStray(15); }     // in the cubes or in the air, where nobody can fight it
    // Metres from the nearest place where the avatar may have been in the last seconds.
    float distanceFrom(Vector3 place, double seconds = delays::roundTrip);
    bool hasStayed(Vector3 place, float reach, double seconds);

    void stream(ViewStream& stream, const CallInfo& info) override;    // reads only the time of the records

protected:
    void created() override;
    void destroyed() override;
    void update() override;

private:
    void look();    // calls arrive between frames, so each check calls this first
    Shooter asShooter();
    Victim asVictim(double late);
    bool canKick(const NetworkView& monster, int damage);
    void tellWeapon();
    void _HoldsWeapon(int weapon, const CallInfo& info);
    void complain(const Attack& attack, const Victim& victim, const std::string& objection);

    Ref<PlayerScript> avatar_;
    Follower trail_;
    Firing firing_;
    Harms harms_;                            // that hazards have done to this avatar
    std::map<int, Harms> harmsOfThings_;     // that this avatar's hazards have done to each monster and vehicle
    int weapon_ = -1;                        // the last weapon that the avatar's client has reported
    double stoodAt_ = 0;                     // when the avatar was last seen without a seat
    int refusals_ = 0, toldRefusals_ = 0;    // of its hits, by this client; and those that the log tells of
    Allowance lines_{1, 10}, tables_{0.1, 2};
};

}

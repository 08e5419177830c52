#pragma once

#include "engine/base/Allowance.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"
#include "game/referee/HazardReferee.h"
#include "game/referee/Pace.h"
#include "game/referee/delays.h"

#include <map>
#include <optional>
#include <string>

namespace tess {

class Pawn;
class PlayerScript;
class WeaponParamsObj;
struct Attack;

// False for places outside of the map and for invalid numbers, since other members may send any place.
bool isOnMap(Vector3 place);

// True if the avatar may have been that near to the place (metres) while a request and its answer were under way.
bool wasNear(const PlayerScript& avatar, Vector3 place, float reach);

// The recent actions of the avatar on the same object, as this client has seen them. This component writes them down and asks the
// referees (game/referee) whether a hit is possible. A victim's client ignores impossible hits.
class Conduct : public Component, public Streamed {
    COMPONENT(Conduct, Component)

public:
    // True if this avatar can have taken this hit. Refusals are logged, at most once a second.
    bool canBe(const Attack& attack, const CallInfo& info);
    // The same for a monster or a vehicle that this client runs. Only the killer's weapon is checked.
    static bool canBe(const NetworkView& thing, const Attack& attack, const CallInfo& info);
    // A pawn's own client may freeze it (traps, bursts). Any other sender needs an avatar with a freezing weapon.
    static bool mayFreeze(const Pawn& victim, float seconds, const CallInfo& info);

    // The avatar lets a grenade, a shell or a missile fly. False if it can't have thrown so many, or has no such launcher.
    bool takeLaunch(const std::string& projectile);
    double lateness() const;    // seconds by which its client's line may delay messages now
    void wasMoved();            // by a call, between two records

    bool hasJumped();    // as in Way; such an avatar takes and hurts nothing
    // Metres from the nearest place where the avatar may have been in the last seconds.
    float distanceFrom(Vector3 place, double seconds = delays::roundTrip);
    bool hasStayed(Vector3 place, float reach, double seconds);

    void stream(ViewStream& stream, const CallInfo& info) override;    // reads only the time of the records

protected:
    void created() override;
    void destroyed() override;
    void update() override;

private:
    struct Victim {
        int id = 0;    // network id
        Way way = {};
        double since = 0;          // others may have seen the victim where it was since then
        float stride = 1.5f;       // metres between a copy and its model in a sprint
        bool isCovered = false;    // sits in a vehicle or a hiding place, which passes its own hits on
        int health = 0;
        int parts = 1;    // that a burst hits one by one
    };
    struct View {
        float until = 0;    // game time
        std::string objection;
    };
    struct Bursts {
        int count = 0;
        double last = 0;
    };
    static std::map<int, Way>& waysBefore();                   // of removed avatars, by network id
    static std::map<std::string, Lateness>& linesBefore();    // of accounts whose avatars were removed
    void look();
    bool isOlderThanHere(double now) const;
    void follow(Vector3 place, double now);
    bool isArriving(double now) const;
    double unseen(double now) const;
    bool beginsLife(Vector3 place);
    bool isFromLastLife(Vector3 place, double now);
    void arrive(Vector3 place, double now);
    bool isCarried(Vector3 place, double now) const;
    bool isThroughCubes(Vector3 place, double now) const;
    bool hasHeld(int weapon, double now) const;
    void tellWeapon();
    void _HoldsWeapon(int weapon, const CallInfo& info);

    Victim asVictim(double late);
    static Victim asVictim(const NetworkView& thing);

    // Each returns an empty text if the hit is possible. The first four are asked of the shooter.
    std::string objectionToShot(const Attack& attack, const Victim& victim);
    std::string objectionToRate(const WeaponParamsObj& weapon, const Victim& victim);
    std::string objectionToSight(const ShotReferee& referee, const WeaponParamsObj& weapon, const Attack& attack,
                                 const Victim& victim);
    std::string objectionToBlast(const WeaponParamsObj& weapon, const std::string& projectile, const Victim& victim);
    std::string objectionToLateRocket(const WeaponParamsObj& weapon, float radius, const Victim& victim);
    std::string objectionToHazard(const Attack& attack, const Victim& victim, const CallInfo& info, const Conduct* owner);
    bool takeHarm(int hazard, float pause, bool isCovered, double late);
    bool hasFrozen(const Pawn& victim, float seconds);
    bool isSpared(const Attack& attack, const Victim& victim);
    void complain(const Attack& attack, const Victim& victim, const std::string& objection);

    Ref<PlayerScript> avatar_;
    double madeAt_ = 0, toldAt_ = 0, recordAt_ = 0;    // of the avatar here, and of its first and last record
    double lookedAt_ = 0;                              // end of the last frame
    double seenAt_ = 0;                                // when its client has last told a place in the world
    Lateness line_;
    float bornAt_ = 0;    // game time of the avatar's birth
    std::optional<Vector3> lastLifesEnd_;    // until the first record of this life
    double rodeAt_ = -100;    // when the avatar last sat in a vehicle
    bool isTold_ = false;
    Way way_;
    bool hasPlace_ = false;              // false for a copy without a record; its way is older than itself then
    int weapon_ = -1;                    // the last weapon that the avatar's client has reported
    std::map<int, double> heldUntil_;    // until when each weapon counts as held

    std::map<int, Pace> hits_;                // by the victim, or 0 for guns that hit only one
    std::map<std::string, Pace> launches_;    // by the projectile
    std::map<int, View> views_;               // by the victim
    Allowance doubtful_{1.0 / 30, 1};         // hits behind walls that count
    Pace freezes_{3};                         // for all of the avatar's victims together
    std::map<int, Pace> harms_;               // by the id of the hazard that has hurt it
    std::map<int, Bursts> bursts_;
    int refused_ = 0;    // refusals since the last log line
    Allowance lines_{1, 10}, tables_{0.1, 2};
};

}

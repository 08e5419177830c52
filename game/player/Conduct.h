#pragma once

#include "engine/base/Allowance.h"
#include "engine/net/ViewStream.h"
#include "engine/scene/Component.h"
#include "game/referee/Pace.h"
#include "game/referee/Hazard.h"

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace tess {

class Pawn;
class PlayerScript;
struct Attack;

// False for places outside of the map and for invalid numbers, since other members may send any place.
bool isOnMap(Vector3 place);

// The recent actions of the avatar on the same object, as this client has seen them. A victim's client uses them to
// recognise impossible hits, and all clients recognise jumps across the map. A stalled connection can deliver many messages
// at once, so only actions that a stall can't explain are refused.
class Conduct : public Component, public Streamed {
    COMPONENT(Conduct, Component)

public:
    // True if this avatar can have taken this hit. Refusals are logged, at most once a second.
    bool canBe(const Attack& attack, const CallInfo& info);
    // The same for a monster. Only the killer's weapon is checked.
    static bool canBe(const Pawn& monster, const Attack& attack, const CallInfo& info);
    // A pawn's own client may freeze it (traps, bursts). Any other sender needs an avatar with a freezing weapon.
    static bool mayFreeze(const Pawn& victim, float seconds, const CallInfo& info);
    // True if the avatar has moved farther than it can run. It may take nothing until it could have run there.
    bool hasJumped();
    // Distance from the nearest place where the avatar may have been in the last seconds.
    float distanceFrom(Vector3 place);
    // True if the avatar has been near the place for that long, at most 8 seconds.
    bool hasStayed(Vector3 place, float reach, double seconds);

    void stream(ViewStream& stream, const CallInfo& info) override;    // reads only the time of the records

protected:
    void created() override;
    void destroyed() override;
    void update() override;

private:
    struct Step {
        double time;
        Vector3 place;
    };
    struct View {
        float until = 0;    // game time
        bool isFree = false;
    };
    struct Bursts {
        int count = 0;
        double last = 0;
    };
    std::string objectionTo(const Attack& attack, const CallInfo& info);    // empty: the hit is possible
    static std::map<int, std::deque<Step>>& waysBefore();                   // of removed avatars, by network id
    void look();
    bool isArriving(double now) const;
    void follow(Vector3 place, double now);
    void countWay(Vector3 place, double now);
    bool isNewLife();
    bool isTriggered(Vector3 from, Vector3 to) const;
    bool hasHeld(int weapon, double now) const;
    float distanceTo(Vector3 place) const;    // distance from the nearest place where the avatar was recently
    std::string objectionToShot(int weapon, int victim, const std::function<float(Vector3)>& distanceTo);
    // True if no wall stands between the places where this avatar may have been when it fired and the places where it may
    // have seen its victim.
    bool hasFreeLineTo(int victim, const std::vector<Vector3>& places);
    std::vector<Vector3> placesSeen() const;    // where others may have seen this avatar in the last two seconds
    bool hasFrozen(float seconds);
    void complain(int victim, const Attack& attack, const std::string& objection);
    std::string objectionToHazard(const Attack& attack, const CallInfo& info);
    std::string objectionToHarm(const NetworkView& source, const Hazard::Harm& harm, int damage, double late);
    void tellWeapon();
    void _HoldsWeapon(int weapon, const CallInfo& info);

    Ref<PlayerScript> avatar_;
    double madeAt_ = 0, toldAt_ = 0, recordAt_ = 0;    // of the avatar here, and of its first and last record
    Lateness line_;
    float bornAt_ = 0;    // game time of the avatar's birth
    bool wasDead_ = true;
    std::deque<Step> way_;
    Step counted_{0, Vector3(0)};    // the part of the way up to here has been compared with the time
    bool hasPlace_ = false;          // false for a copy without a record; its way is older than itself then
    Pace legs_{1};
    int weapon_ = -1;                    // the last weapon that the avatar's client has reported
    std::map<int, double> heldUntil_;    // until when each weapon counts as held
    // By the id of the avatar or monster that it has hit, and whether with a shell
    std::map<std::pair<int, bool>, Pace> hits_;
    std::map<int, View> views_;          // by the id of the victim
    Allowance doubtful_{1.0 / 30, 1};    // hits behind walls that count
    Pace freezes_{3};                    // for all of the avatar's victims together
    std::map<int, Pace> harms_;          // by the id of the hazard that has hurt it
    std::map<int, Bursts> bursts_;
    int refused_ = 0;    // refusals since the last log line
    Allowance lines_{1, 10};
};

}

#pragma once

#include "engine/base/maths.h"

#include <deque>
#include <functional>
#include <string>
#include <vector>

namespace tess {

// True if nothing stands between two places.
using Sight = std::function<bool(Vector3 from, Vector3 to)>;

// True if something can get there straight on, around a corner or over an edge. `longest`: metres that it can have moved.
bool leadsTo(Vector3 from, Vector3 to, float longest, const Sight& isFree);
bool isWalkable(Vector3 from, Vector3 to, float longest, const Sight& isFree);    // the same for the feet of an avatar

// The shortest time in which an avatar can go so far, in seconds. Falls and vehicles are faster than any run.
double secondsFor(Vector3 step, bool isRidden);

// Where an avatar has been in the last seconds, as one client has seen it: a plain table of times and places. A refusal in a log
// shows this table, and read() makes the way of a test out of it.
class Way {
public:
    struct Step {
        double time = 0;
        Vector3 place{0};
        double late = 0;          // seconds by which the member's line may have delayed the step
        double walk = 0;          // seconds of a walk here, around all walls, if no run explains the step; 0 for other steps
        bool isFree = false;      // a new life, a returning line or a teleporter has brought the avatar here
        bool isRidden = false;    // in a vehicle
        bool isBlocked = false;    // only a way through cubes leads here
    };
    void add(const Step& step);
    void clear() { steps_.clear(); }

    bool empty() const { return steps_.empty(); }
    const Step& last() const { return steps_.back(); }
    const std::deque<Step>& steps() const { return steps_; }
    std::vector<Vector3> places(double since) const;    // also the place where the avatar stood at that time

    float distanceTo(Vector3 place, double since) const;                             // from the nearest of these places
    bool hasStayed(Vector3 place, float reach, double seconds, double now) const;    // for that long

    // True if the avatar has moved farther than it can run, climb, be lifted or fall, until it could have walked there.
    bool hasJumped(double now) const;

    std::string table(double now) const;
    static Way read(const std::string& table);

    static constexpr double remembered = 16;    // seconds
    static constexpr double saved = 0.45;       // seconds of a run in one step, a bit more than between two records

private:
    std::deque<Step> steps_;
};

}

#pragma once

#include "game/referee/delays.h"

#include <algorithm>
#include <optional>

namespace tess {

// The delay that messages of a member may have: after a stall, all delayed messages arrive at once, or the line stays late for a
// while. Times are in seconds.
//
// A changed program can hold its messages back on purpose, so stalls are forgiven only as often as bad lines have them.
class Lateness {
public:
    // `ownPause`: the time since this client has last looked for messages, which isn't the member's fault.
    void hear(double now, double ownPause = 0) {
        const double gone = now - heardAt_.value_or(now);
        heardAt_ = now;
        if (gone <= delays::usualPause) return;
        const double late = forgiven(gone, ownPause, now);
        pay(std::max(late - ownPause, 0.0), now);
        late_ = now < arrivesUntil_ ? std::max(late_, late) : late;
        arrivesUntil_ = now + arrival;
    }
    // `age`: of a message that tells its own time. It can be older than the last silence was long, since stalls add up, and a line can
    // stay late. To believe that costs as much patience as a silence.
    void believe(double now, double age) {
        const double known = now < arrivesUntil_ ? late_ : 0;
        const double more = std::min(std::min(age - delays::usualPause, delays::longestSilence) - known, patienceAt(now));
        if (more <= 0) return;
        pay(more, now);
        late_ = known + more;
        if (now >= arrivesUntil_) arrivesUntil_ = now + arrival;
    }
    double at(double now) const {
        return std::max(forgiven(now - heardAt_.value_or(now), 0, now), now < arrivesUntil_ ? late_ : 0);
    }

    bool isRested(double now) const { return patienceAt(now) >= delays::longestStall; }    // as patient as with a new line

private:
    static constexpr double arrival = 3, recovery = 0.15;    // of the patience, in each second

    void pay(double seconds, double now) {
        patience_ = patienceAt(now) - seconds;
        patientAt_ = now;
    }
    double patienceAt(double now) const {
        return std::min(delays::longestStall, patience_ + (now - patientAt_.value_or(now)) * recovery);
    }
    double forgiven(double gone, double ownPause, double now) const {
        return std::min({gone, delays::longestSilence, ownPause + patienceAt(now)});
    }

    std::optional<double> heardAt_, patientAt_;
    double late_ = 0, arrivesUntil_ = 0, patience_ = delays::longestStall;
};

// Limits how many actions fit into a time. The allowance grows with the clock, up to a maximum.
class Pace {
public:
    explicit Pace(double saved) : saved_(saved) {}

    // Returns false when the allowance is too small for the action.
    bool take(double seconds, double now, double late) {
        pass(now, late);
        if (left_ < seconds) return false;
        left_ -= seconds;
        return true;
    }
    // Counts an action that has already happened. The allowance can become negative.
    void spend(double seconds, double now, double late) {
        pass(now, late);
        left_ = std::max(left_ - seconds, -mostDebt);
    }
    // Each new thing that allows actions brings some at once.
    void add(double seconds) {
        saved_ += seconds;
        left_ += seconds;
    }
    bool isInDebt(double now, double late) {
        pass(now, late);
        return left_ < 0;
    }

private:
    static constexpr double mostDebt = 15;

    void pass(double now, double late) {
        // The first actions can belong to a stall, too.
        left_ = last_ ? std::min(left_ + now - *last_, saved_ + late) : saved_ + late;
        last_ = now;
    }

    double saved_, left_ = 0;
    std::optional<double> last_;
};

}

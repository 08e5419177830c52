#pragma once

#include <algorithm>
#include <optional>

namespace tess {

// The delay that messages of a member may have: after a stall, all delayed messages arrive at once. Times are in seconds.
class Lateness {
public:
    void hear(double now) {
        const double gone = now - heardAt_.value_or(now);
        heardAt_ = now;
        if (gone <= usual) return;
        late_ = std::min(longest, now < arrivesUntil_ ? std::max(late_, gone) : gone);
        arrivesUntil_ = now + arrival;
    }
    double at(double now) const {
        const double silent = now - heardAt_.value_or(now);
        return std::min(longest, std::max(silent, now < arrivesUntil_ ? late_ : 0));
    }

private:
    static constexpr double usual = 0.6, longest = 7, arrival = 3;

    std::optional<double> heardAt_;
    double late_ = 0, arrivesUntil_ = 0;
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

#pragma once

#include <algorithm>
#include <optional>

namespace tess {

// How late news of somebody may be: a line that was silent brings all that happened meanwhile at once. Clocks are in seconds.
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

// The time that somebody's acts may take. It comes as the clock runs, and some of it is saved.
class Pace {
public:
    explicit Pace(double saved) : saved_(saved), left_(saved) {}

    // False when there was no time for it.
    bool take(double seconds, double now, double late) {
        pass(now, late);
        if (left_ < seconds) return false;
        left_ -= seconds;
        return true;
    }
    // What has happened anyway can leave a debt.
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
        left_ = std::min(left_ + now - last_.value_or(now), saved_ + late);
        last_ = now;
    }

    double saved_, left_;
    std::optional<double> last_;
};

}

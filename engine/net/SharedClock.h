#pragma once

#include <vector>

namespace tess {

// The relay's clock, as far as its answers to pings tell it. Times are in seconds.
class SharedClock {
public:
    void reset() { samples_.clear(); }    // for another connection; the time goes on
    // `theirs` is the other side's time between the two own ones. Throws for an impossible answer.
    void learn(double sentAt, double theirs, double receivedAt);

    double time(double own) const { return own + offset_; }
    double roundTrip() const { return roundTrip_; }

private:
    struct Sample {
        double roundTrip, offset;
    };
    std::vector<Sample> samples_;    // the last few
    double offset_ = 0;
    double roundTrip_ = 0;
};

}

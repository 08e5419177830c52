#pragma once

#include <cstdint>

namespace tess {

// The same moment on two clocks: the server's, in Unix seconds, and the game's. Answers of the server use the first clock,
// and the profile uses the second.
struct ServerTime {
    int64_t unix = 0;
    double game = 0;

    // The result is never 1, because 1 means "for ever" in the profile.
    int64_t onGameClock(int64_t time) const {
        const int64_t there = static_cast<int64_t>(game) + time - unix;
        return there == 1 ? 0 : there;
    }
};

}

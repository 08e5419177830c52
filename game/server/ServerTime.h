#pragma once

#include <cstdint>

namespace tess {

// One moment by two clocks: the server's, in Unix seconds, and the game's. Answers tell times by the first, the profile
// keeps them by the second.
struct ServerTime {
    int64_t unix = 0;
    double game = 0;

    // Never 1, which stands for ever there.
    int64_t onGameClock(int64_t time) const {
        const int64_t there = static_cast<int64_t>(game) + time - unix;
        return there == 1 ? 0 : there;
    }
};

}

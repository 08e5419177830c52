#pragma once

#include <cstdint>

namespace tess {

// One moment by two clocks: the server's, in Unix seconds, and the game's. Answers tell times by the first, the profile
// keeps them by the second.
struct ServerTime {
    int64_t unix = 0;
    double game = 0;

    int64_t onGameClock(int64_t time) const { return static_cast<int64_t>(game) + time - unix; }
};

}

#pragma once

namespace tess {

// Several things that are sold together.
struct PackInfo {
    static constexpr int starter = 128;    // for new players
    int type = 0;
};

}

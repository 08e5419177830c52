#pragma once

#include "game/world/Cell.h"

namespace tess {

// The sides of a cube. Shapes and tables use the same order: +y −y +z −z +x −x.
struct Side {
    enum : int { top, bottom, front, back, right, left, count };
    static constexpr Cell offset[count] = {{0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}};
};

}

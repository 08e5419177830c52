#pragma once

#include "game/world/Cell.h"

namespace tess {

// The sides of a cube, in the order that shapes and tables keep: +y −y +z −z +x −x.
struct Side {
    enum : int { top, bottom, front, back, right, left, count };
    static constexpr Cell offset[count] = {{0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-1, 0, 0}};
};

}

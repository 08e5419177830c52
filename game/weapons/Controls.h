#pragma once

#include "engine/base/maths.h"

namespace tess {

// The wishes of an avatar's player for one frame. A Mind fills them in, or the stream for a copy. Moving, firing and animation
// read nothing else.
struct Controls {
    Vector2 stick{0};    // x right, y forward, up to 1
    bool left = false, right = false, forward = false, backward = false;
    bool jump = false, down = false, sprint = false;
    Vector2 turn{0};                       // degrees: to the right, up
    bool fire = false, fireNow = false;    // trigger held; trigger pulled in this frame
    bool lookPlayers = false;              // zombies: see people through walls
};

}

#pragma once

#include "engine/base/maths.h"

namespace tess {

// What the one who plays an avatar wants in this frame. A Mind fills it in, for copies the stream does; moving, firing and
// animation read nothing else.
struct Controls {
    Vector2 stick{0};    // x right, y forward, up to 1
    bool left = false, right = false, forward = false, backward = false;
    bool jump = false, down = false, sprint = false;
    Vector2 turn{0};                       // degrees: to the right, up
    bool fire = false, fireNow = false;    // the trigger is held; it was pulled in this frame
    bool lookPlayers = false;              // zombies see people through walls
};

}

#pragma once

#include "engine/base/maths.h"

namespace tess {

// Scales the immediate controls to the reference size of the widgets, so that they are as large on every screen.
struct TUI {
    static void DownScale();    // first in a gui() handler
    static int width();
    static int height();
    // At least 1000 wide and 600 high, in the shape of the screen.
    static Vector2 referenceSize(Vector2 screen);
};

}

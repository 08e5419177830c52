#pragma once

#include "engine/base/maths.h"

namespace tess {

// Scales the immediate controls to the reference size of the widgets, so that they look equally large on every screen.
struct TUI {
    static void DownScale();    // call first in a gui() handler
    static int width();
    static int height();
    // A size with the proportions of the screen, at least 1000 wide and 600 high.
    static Vector2 referenceSize(Vector2 screen);
};

}

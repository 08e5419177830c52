#pragma once

#include "engine/base/maths.h"

// The screen in units: x right and y up from its centre. It is at least 1000 x 600 units large.
namespace tess {

inline constexpr Vector2 leastScreen{1000, 600};

// The smallest size of the screen's shape that holds `least`, in whole units: 1067 x 600 for 1920 x 1080 pixels.
Vector2 unitsOf(Vector2 pixels, Vector2 least = leastScreen);

// Of the screen as it is now.
Vector2 screenPixels();
float pixelsPerUnit();

}

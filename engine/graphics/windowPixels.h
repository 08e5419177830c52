#pragma once

#include "engine/graphics/Screen.h"

namespace tess {

// How many pixels a window draws; 0 while it is minimised. Its size as SDL tells it counts in points, which can be larger.
Resolution pixelsOf(SDL_Window* window);

}

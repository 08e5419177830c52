#include "engine/graphics/windowPixels.h"

#include <emscripten/html5.h>

namespace tess {

// page/main.cpp gives the canvas its pixels, of which SDL knows nothing.
Resolution pixelsOf(SDL_Window*) {
    Resolution pixels;
    emscripten_get_canvas_element_size("#canvas", &pixels.width, &pixels.height);
    return pixels;
}

}

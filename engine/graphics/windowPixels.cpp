/*
 * Asks SDL for the size of a window's OpenGL surface.
 */
#include "engine/graphics/windowPixels.h"

#include <SDL.h>

namespace tess {

Resolution pixelsOf(SDL_Window* window) {
    Resolution pixels;
    SDL_GL_GetDrawableSize(window, &pixels.width, &pixels.height);
    return pixels;
}

}

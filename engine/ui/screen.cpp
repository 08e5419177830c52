/*
 * Fits the least size in units to the screen's shape and derives the scale from the heights.
 */
#include "engine/ui/screen.h"

#include "engine/graphics/Screen.h"
#include "engine/ui/UiRoot.h"

namespace tess {

Vector2 unitsOf(Vector2 pixels, Vector2 least) {
    if (pixels.x <= 0 || pixels.y <= 0) return least;
    // For 600 x 1200 pixels the width decides: 1000 / 0.5 makes a height of 2000, and the result
    // is 1000 x 2000.
    float height = std::max(least.y, rounded(least.x / (pixels.x / pixels.y)));
    return {rounded(height / pixels.y * pixels.x), height};
}

Vector2 screenPixels() { return {screen().width(), screen().height()}; }

float pixelsPerUnit() {
    Ref<UiRoot> root = UiRoot::current();
    return screenPixels().y / (root ? root->size() : unitsOf(screenPixels())).y;
}

}

#pragma once

#include <cstdint>

namespace tess {

// Drivers compile a program anew for each kind of texture, blending and depth test, which takes up to a tenth of a second. So this
// draws one thing of each look that the loaded textures and materials can have, on a single pixel. Each call goes on for some
// milliseconds and returns true when all looks are prepared. `sceneBuffer` is the frame buffer into which scenes are drawn.
bool drawLooks(uint32_t sceneBuffer);

}

#pragma once

#include "engine/graphics/Batch.h"

namespace tess {

// Draws all live cameras in their order. Does nothing without a display.
void drawCameras();

// Behind a loading screen these do what would hold up the first frames, or a later one. Each call goes on for some milliseconds and
// returns true when all is done.
bool prepareLooks();    // prepares the graphics card's programs for all textures and materials that are loaded
bool sendScene();       // sends the meshes and textures of the scene to the graphics card

// Draws a batch at once and over everything, in pixels from the lower left corner of the screen.
void drawInPixels(const Batch& batch, const Matrix4& place = Matrix4(1));

// The last picture of the whole screen, as PNG. Without a display it is an empty picture of the same size.
Bytes captureScreen();

// While an interface covers the whole screen, the scene behind it isn't drawn. Each call with true needs one with false.
void coverScene(bool covered);
bool isSceneCovered();

// The picture quality; 0 is for slow machines. Game code reads it, too.
inline constexpr int qualityLevels = 3;
int qualityLevel();
void setQualityLevel(int level);

struct DrawCounts {
    int draws = 0;
    int triangles = 0;
};
DrawCounts lastDrawCounts();    // counts of the last drawCameras()

}

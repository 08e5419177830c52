#pragma once

#include "engine/graphics/Batch.h"

namespace tess {

// The drawing step of a frame: every live camera in its order. Without a display there is nothing to do.
void drawCameras();

// Right away, over everything, in pixels from the lower left corner of the screen.
void drawInPixels(const Batch& batch, const Matrix4& place = Matrix4(1));

// The whole screen as it was drawn, as PNG. Without a display it is a picture of its size.
Bytes captureScreen();

// While an interface covers the whole screen, nothing behind it is drawn. Covers are counted.
void coverScene(bool covered);
bool isSceneCovered();

// 0 is for slow machines. Game code reads it, too.
inline constexpr int qualityLevels = 3;
int qualityLevel();
void setQualityLevel(int level);

struct DrawCounts {
    int draws = 0;
    int triangles = 0;
};
DrawCounts lastDrawCounts();    // of the last drawCameras()

}

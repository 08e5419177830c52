#pragma once

#include "engine/graphics/GpuHandle.h"

namespace tess {

// The scene is drawn into this buffer, then copied to the screen. The buffer is smaller on slow machines.
class SceneBuffer {
public:
    void resize(int width, int height, int samples);
    int width() const { return width_; }
    int height() const { return height_; }
    uint32_t frameBuffer() const { return frame_.id(); }
    void show(int screenWidth, int screenHeight) const;

private:
    GpuHandle frame_, color_, depth_;
    int width_ = 0, height_ = 0, samples_ = 0;
};

}

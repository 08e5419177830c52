#pragma once

#include "engine/graphics/GpuHandle.h"

namespace tess {

// Where the scene is drawn before it comes to the screen: smaller on slow machines, with smooth edges on fast ones.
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

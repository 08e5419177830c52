#pragma once

#include "engine/graphics/GpuHandle.h"

#include <string>

namespace tess {

class Camera;
class DrawList;
class Environment;
class Painter;

// The solid surfaces on the `stillLayers` of a camera, drawn once and copied into each frame with their depth. Without a graphics
// card, copying them takes a tenth of the time of drawing them.
class StillPicture {
public:
    // Fills the painter's target with the picture, and takes its surfaces out of the list. Returns false and does nothing
    // while the view, the light or one of the surfaces changes.
    bool show(const Camera& camera, DrawList& list, const Environment& environment, Painter& painter);

private:
    void resize(const Painter& painter);
    void copy(uint32_t from, uint32_t to) const;

    GpuHandle frame_, color_, depth_;
    int width_ = 0, height_ = 0;
    std::string shownFor_;    // the bytes of all values that the last frame depended on
    bool isDrawn_ = false;    // the buffer has the picture for these values
    bool canCopy_ = true;     // false: the screen's depth has another format
};

}

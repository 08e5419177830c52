#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// The soft glow around a lamp or a flame, which always faces the camera.
//
//     <Halo size="3.4" color="#ffe8c080"/>
class Halo : public Renderer {
    COMPONENT(Halo, Renderer)

public:
    float size = 1;    // metres across
    Color color;

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

private:
    mutable Batch batch_;
};

}

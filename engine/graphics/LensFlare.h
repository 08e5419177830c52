#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// The glare of a light that shines into the camera: a soft glow with rays. Its size on the screen is always the same.
class LensFlare : public Renderer {
    COMPONENT(LensFlare, Renderer)

public:
    float brightness = 1;
    Color color;

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

private:
    mutable Batch batch_;
};

}

#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// A texture that cameras draw into. Made in the size in which it is shown, and dropped with it.
class RenderTexture : public Texture {
    RECORD(RenderTexture, Texture)

public:
    RenderTexture() : RenderTexture(256, 256) {}
    RenderTexture(int width, int height);

    uint32_t onCard() const override;
    uint32_t frameBuffer() const;

protected:
    void unload() override;

private:
    mutable GpuHandle color_, depth_, frame_;
};

}

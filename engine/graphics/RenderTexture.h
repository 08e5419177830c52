#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// A texture into which cameras draw. Make it in the size in which it is shown, and drop it afterwards.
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

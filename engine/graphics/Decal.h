#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// A flat picture on a surface, such as a bullet hole. It lies in the plane of its object's x and y axes and shows one frame
// of its material's texture.
class Decal : public Renderer {
    COMPONENT(Decal, Renderer)

public:
    Vector2 size{0.2f, 0.2f};
    int columns = 1, rows = 1;    // number of frames in the texture, the first one at the top left
    int frame = 0;
    float lifetime = 0;    // seconds until the decal removes its object; 0: never
    float fadeTime = 1;    // seconds of fading at the end of the lifetime

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

protected:
    void enabled() override;
    void update() override;

private:
    float left_ = 0;
    mutable Batch batch_;
};

}

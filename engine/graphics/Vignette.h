#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// White, and clear in the middle: drawn over the whole screen it tints the edges.
class Vignette : public Texture {
    RECORD(Vignette, Texture)

public:
    Vignette();
    float clear = 0.35f;    // of the way from the middle to a corner
    float least = 0;        // what it covers in the middle

protected:
    Picture make() const override;
};

}

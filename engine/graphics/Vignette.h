#pragma once

#include "engine/graphics/Texture.h"

namespace tess {

// A white texture with a clear middle. Drawn over the whole screen, it tints the edges.
class Vignette : public Texture {
    RECORD(Vignette, Texture)

public:
    Vignette();
    float clear = 0.35f;    // radius of the clear middle; 1 reaches the corners
    float least = 0;        // coverage in the middle

protected:
    Picture make() const override;
};

}

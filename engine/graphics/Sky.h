#pragma once

#include "engine/graphics/Batch.h"

namespace tess {

class Environment;

// The dome above a camera: from the horizon to the zenith, with clouds that drift.
class Sky {
public:
    // Around the camera's place, as large as its far plane.
    const Batch& dome(const Environment& environment, float radius);

private:
    Batch dome_;
    Vector3 made_[2];
    float radius_ = 0;
};

}

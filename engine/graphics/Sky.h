#pragma once

#include "engine/graphics/Batch.h"

namespace tess {

class Environment;

// The background of a scene: colours from the horizon to the zenith, the sun or the moon, and drifting clouds of blocks.
class Sky {
public:
    // Makes the batches for a camera at this place. They lie around it and reach to its far plane.
    void make(const Environment& environment, Vector3 place, float farPlane);
    const Batch& dome() const { return dome_; }
    const Batch& clouds() const { return clouds_; }
    Vector3 cloudPlace() const { return cloudPlace_; }    // relative to the camera

private:
    void makeDome(const Environment& environment, float radius);
    void makeClouds(const Environment& environment, glm::ivec2 cell, float reach);

    Batch dome_, clouds_;
    Vector3 cloudPlace_{0};
    std::array<float, 12> domeOf_{}, cloudsOf_{};    // the values from which dome and clouds were made
};

}

#pragma once

#include "engine/graphics/Batch.h"

namespace tess {

class Environment;

// What a camera sees behind everything: colours from the horizon to the zenith, the sun or the moon, and clouds of blocks
// that drift.
class Sky {
public:
    // For a camera at this place. The batches lie around it and reach to its far plane.
    void make(const Environment& environment, Vector3 place, float farPlane);
    const Batch& dome() const { return dome_; }
    const Batch& clouds() const { return clouds_; }
    Vector3 cloudPlace() const { return cloudPlace_; }    // from the camera

private:
    void makeDome(const Environment& environment, float radius);
    void makeClouds(const Environment& environment, glm::ivec2 cell, float reach);

    Batch dome_, clouds_;
    Vector3 cloudPlace_{0};
    std::array<float, 12> domeOf_{}, cloudsOf_{};    // what they were made from
};

}

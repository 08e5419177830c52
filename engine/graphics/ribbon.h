#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/View.h"

#include <span>

namespace tess {

// The directions of a flat piece that faces the camera.
struct Facing {
    explicit Facing(const View& view);
    Vector3 right, up;
};

struct RibbonPoint {
    Vector3 position{0};
    float width = 0.1f;
    Color color;
};

// Adds a band through the points that turns its flat side to the camera. The texture runs along it once.
void addRibbon(Batch& batch, const View& view, std::span<const RibbonPoint> points);

// The colour at t, 0 to 1, where the given colours are spread evenly. Without colours it is white.
Color colorAt(std::span<const Color> colors, float t);

}

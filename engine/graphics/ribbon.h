#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/View.h"

#include <span>

namespace tess {

// The directions of a flat thing that looks at the camera.
struct Facing {
    explicit Facing(const View& view);
    Vector3 right, up;
};

struct RibbonPoint {
    Vector3 position{0};
    float width = 0.1f;
    Color color;
};

// A band through the points that turns its flat side to the camera. The texture runs once along it.
void addRibbon(Batch& batch, const View& view, std::span<const RibbonPoint> points);

// Of several colours, spread evenly from 0 to 1. None is white.
Color colorAt(std::span<const Color> colors, float t);

}

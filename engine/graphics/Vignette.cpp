#include "engine/graphics/Vignette.h"

#include "engine/base/maths.h"

namespace tess {

void Vignette::describe(Describe<Vignette>& vignette) {
    vignette.field("clear", &Vignette::clear).field("least", &Vignette::least);
}

Vignette::Vignette() {
    repeats = shrinks = false;    // it covers the whole screen
    smooth = false;               // so it takes less time without a graphics card; its pixels hardly differ from each other
    setSize(256, 256);
}

Picture Vignette::make() const {
    Picture picture(width(), height());
    for (int y = 0; y < height(); ++y) {
        for (int x = 0; x < width(); ++x) {
            Vector2 way = Vector2(x + 0.5f, y + 0.5f) / Vector2(width(), height()) * 2.f - Vector2(1);
            float edge = clamp01((glm::length(way) / std::sqrt(2.f) - clear) / (1 - clear));
            picture.set(x, y, toBytes({1, 1, 1, lerp(least, 1, edge * edge * (3 - 2 * edge))}));
        }
    }
    return picture;
}

}

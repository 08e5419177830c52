#pragma once

#include "engine/graphics/Texture.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <vector>

namespace tess::builder {

// Draws triangles into a picture: what is near hides what is far. Each pixel is the mean of `steps` × `steps` places.
class Raster {
public:
    // A corner of a triangle, in pixels from the lower left.
    struct Corner {
        Vector2 place{0};
        float depth = 0;       // less is in front
        float nearness = 1;    // 1 ÷ distance from the eye; the same for all without perspective
    };

    Raster(int width, int height, int steps);

    // `colorAt` gets the shares that the corners have in a place, and returns its colour; half transparent ones lie over what
    // was drawn before them.
    template<class ColorAt>
    void draw(std::array<Corner, 3> corners, ColorAt colorAt);
    Picture picture() const;

private:
    int width_, height_, steps_;    // places
    std::vector<float> depth_;
    std::vector<Color> colors_;
};

// A place in a tile of an atlas, which repeats.
Color tileColor(const Texture& atlas, int tile, Vector2 uv);

template<class ColorAt>
void Raster::draw(std::array<Corner, 3> corners, ColorAt colorAt) {
    for (Corner& corner : corners) corner.place *= static_cast<float>(steps_);
    const auto& [a, b, c] = corners;
    const float area = (b.place.x - a.place.x) * (c.place.y - a.place.y) - (c.place.x - a.place.x) * (b.place.y - a.place.y);
    if (std::abs(area) < 1e-6f) return;
    const Vector2 low = glm::min(a.place, glm::min(b.place, c.place)), high = glm::max(a.place, glm::max(b.place, c.place));
    auto limit = [](float value, int size) { return static_cast<int>(std::clamp(value, 0.f, static_cast<float>(size))); };
    for (int y = limit(low.y, height_); y < limit(high.y + 1, height_); ++y) {
        for (int x = limit(low.x, width_); x < limit(high.x + 1, width_); ++x) {
            const Vector2 point = Vector2(x, y) + 0.5f - a.place, ab = b.place - a.place, ac = c.place - a.place;
            const float ofB = (point.x * ac.y - ac.x * point.y) / area, ofC = (ab.x * point.y - point.x * ab.y) / area;
            const float ofA = 1 - ofB - ofC;
            if (ofA < 0 || ofB < 0 || ofC < 0) continue;
            const auto place = static_cast<size_t>(y * width_ + x);
            const float depth = ofA * a.depth + ofB * b.depth + ofC * c.depth;
            if (depth >= depth_[place]) continue;
            const Vector3 shares(ofA * a.nearness, ofB * b.nearness, ofC * c.nearness);
            const Color color = colorAt(shares / (shares.x + shares.y + shares.z));
            if (color.a <= 0) continue;
            Color& seen = colors_[place];
            if (color.a >= 1) depth_[place] = depth;
            const float rest = seen.a * (1 - color.a), alpha = color.a + rest;
            auto over = [&](float above, float below) { return (above * color.a + below * rest) / alpha; };
            seen = {over(color.r, seen.r), over(color.g, seen.g), over(color.b, seen.b), alpha};
        }
    }
}

}

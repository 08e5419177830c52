#include "engine/graphics/Paint.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int size = pixelsPerMetre;

// The same for the same pixel, −1 to 1.
float noiseAt(int x, int y, uint32_t kind) {
    uint32_t mixed = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + kind * 2246822519u;
    mixed = (mixed ^ mixed >> 13) * 1274126177u;
    return float((mixed ^ mixed >> 16) & 0xffff) / 32767.5f - 1;
}

// What a pattern does to a pixel: 1 is the second colour, 0 the first, below 0 lighter than that.
struct Mark {
    float second = 0;
    float opacity = 1;
};

Mark bricks(int x, int y) {
    int row = y / 4;
    bool joint = y % 4 == 0 || (x + row % 2 * 4) % 8 == 0;
    return {joint ? 1.f : y % 4 == 3 ? -0.25f : 0.f};
}

Mark planks(int x, int y) {
    int row = y / 4;
    bool joint = y % 4 == 0 || (x + row * 7) % size == 3;
    float grain = noiseAt(x / 5, y, 11) > 0.45f ? 0.22f : 0;
    return {joint ? 0.9f : y % 4 == 3 ? -0.2f : grain};
}

Mark slabs(int x, int y) {
    bool joint = x == 0 || y == 0, rim = x == 1 || y == size - 1;
    float chip = noiseAt(x / 2, y, 5) > 0.72f ? 0.22f : 0;
    return {joint ? 0.75f : rim ? -0.2f : chip};
}

Mark blocks(int x, int y) {
    bool edge = x == 0 || y == 0, light = y == size - 1 || x == size - 1;
    float hole = noiseAt(x / 2, y / 2, 3) > 0.85f ? 0.45f : 0;
    return {edge ? 1.f : light ? -0.3f : hole};
}

Mark grass(int x, int y) {
    float blade = noiseAt(x / 2, y, 7);
    return {blade > 0.35f ? 0.8f : blade < -0.6f ? -0.35f : 0.f};
}

Mark plates(int x, int y) {
    int u = x % 8, v = y % 8;
    bool rivet = (u == 2 || u == 6) && (v == 2 || v == 6);
    return {u == 0 || v == 0 ? 0.9f : rivet ? 0.5f : v == 7 ? -0.3f : 0.f};
}

Mark stripes(int x, int y) { return {(x + y) % 8 < 4 ? 1.f : 0.f}; }

Mark leaves(int x, int y) {
    float leaf = noiseAt(x / 2, y / 2, 9) + noiseAt(x, y, 13) * 0.3f;
    return {leaf > 0.2f ? 0.7f : leaf < -0.7f ? -0.3f : 0.f};
}

Mark glass(int x, int y) {
    bool frame = x == 0 || y == 0 || x == size - 1 || y == size - 1;
    int streak = (x + y) % size;
    return {frame ? 1.f : 0.f, frame ? 1.f : streak == 6 || streak == 7 || streak == 10 ? 0.5f : 0.25f};
}

Mark markAt(Pattern pattern, int x, int y) {
    switch (pattern) {
    case Pattern::plain: break;
    case Pattern::bricks: return bricks(x, y);
    case Pattern::planks: return planks(x, y);
    case Pattern::slabs: return slabs(x, y);
    case Pattern::blocks: return blocks(x, y);
    case Pattern::grass: return grass(x, y);
    case Pattern::plates: return plates(x, y);
    case Pattern::stripes: return stripes(x, y);
    case Pattern::leaves: return leaves(x, y);
    case Pattern::glass: return glass(x, y);
    }
    return {};
}

}

void Paint::describe(Describe<Paint>& paint) {
    paint.field("name", &Paint::name)
        .field("color", &Paint::color)
        .field("second", &Paint::second)
        .field("pattern", &Paint::pattern)
        .field("noise", &Paint::noise)
        .field("glow", &Paint::glow);
}

Picture paintTile(const Paint& paint) {
    Color second = paint.second;
    if (second.a == 0) second = {paint.color.r * 0.78f, paint.color.g * 0.78f, paint.color.b * 0.80f, 1};
    Picture tile(size, size);
    for (int y = 0; y < size; ++y) {
        for (int x = 0; x < size; ++x) {
            Mark mark = markAt(paint.pattern, x, y);
            float speck = 1 + noiseAt(x, y, uint32_t(paint.pattern) + 31) * paint.noise;
            auto mix = [&](float a, float b) { return (a + (b - a) * mark.second) * speck; };
            tile.set(x, y, toBytes({mix(paint.color.r, second.r), mix(paint.color.g, second.g), mix(paint.color.b, second.b),
                                    paint.color.a * mark.opacity}));
        }
    }
    return tile;
}

}

#include "engine/graphics/Paint.h"

#include <algorithm>
#include <cstdlib>

namespace tess {

namespace {

constexpr int size = pixelsPerMetre;

// A random number from −1 to 1 that is always the same for a pixel.
float noiseAt(int x, int y, uint32_t kind) {
    uint32_t mixed = uint32_t(x) * 374761393u + uint32_t(y) * 668265263u + kind * 2246822519u;
    mixed = (mixed ^ mixed >> 13) * 1274126177u;
    return float((mixed ^ mixed >> 16) & 0xffff) / 32767.5f - 1;
}

// The effect of a pattern on a pixel: 1 is the second colour, 0 the first one, and below 0 is lighter than the first one.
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
    return {frame ? 1.f : 0.f, frame ? 1.f : streak == 6 || streak == 7 || streak == 10 ? 0.45f : 0.25f};
}

Mark stones(int x, int y) {
    constexpr int rows[] = {0, 5, 11, 16};
    int row = y < rows[1] ? 0 : y < rows[2] ? 1 : 2, along = (x + row * 5) % size;
    bool joint = y == rows[row] || along == 0 || along == 6 || along == 11;
    return {joint ? 1.f : y == rows[row + 1] - 1 ? -0.3f : noiseAt(along / 6, row, 17) * 0.15f};
}

Mark bark(int x, int y) {
    bool furrow = (x + (noiseAt(x / 4, y / 5, 19) > 0 ? 1 : 0)) % 4 == 0;
    return {furrow ? 1.f : noiseAt(x, y / 3, 23) > 0.5f ? 0.5f : 0.f};
}

Mark rings(int x, int y) {
    int ring = std::max(std::abs(x * 2 - size + 1), std::abs(y * 2 - size + 1)) / 2;
    return {ring == size / 2 - 1 ? 1.f : ring % 2 ? 0.45f : 0.f};
}

Mark fringe(int x, int y) {
    int depth = 3 + (noiseAt(x / 2, 0, 29) > 0.1f) + 2 * (noiseAt(x, 1, 29) > 0.6f);
    return {y >= size - depth ? 1.f : noiseAt(x / 2, y / 2, 7) > 0.5f ? -0.12f : 0.f};
}

Mark ripples(int x, int y) { return {noiseAt((x + y / 3 * 5) % size / 4, y / 2, 37) > 0.3f ? 1.f : 0.f}; }

Mark crate(int x, int y) {
    bool rim = x < 2 || y < 2 || x >= size - 2 || y >= size - 2, edge = x == 2 || y == 2 || x == size - 3 || y == size - 3;
    bool brace = std::abs(x - y) < 2;
    if (edge && !rim) return {1};
    if (rim || brace) return {noiseAt(x / 5, y / 5, 41) > 0.6f ? 0.2f : -0.15f};
    return {y % 4 == 2 ? 0.9f : 0.45f};
}

Mark grating(int x, int y) {
    bool bar = x % 4 == 0 || y % 4 == 0, rim = x == 0 || y == 0 || x == size - 1 || y == size - 1;
    return {rim ? 1.f : 0.f, bar || rim ? 1.f : 0.f};
}

Mark fence(int x, int y) {
    bool board = x % 5 < 3 && y < size - 1, rail = y / 2 == 1 || y / 2 == 5;
    return {rail && !board ? 1.f : x % 5 == 2 ? 0.5f : 0.f, board || rail ? 1.f : 0.f};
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
    case Pattern::stones: return stones(x, y);
    case Pattern::bark: return bark(x, y);
    case Pattern::rings: return rings(x, y);
    case Pattern::fringe: return fringe(x, y);
    case Pattern::ripples: return ripples(x, y);
    case Pattern::crate: return crate(x, y);
    case Pattern::grating: return grating(x, y);
    case Pattern::fence: return fence(x, y);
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
            tile.set(x, y,
                     toBytes({mix(paint.color.r, second.r), mix(paint.color.g, second.g), mix(paint.color.b, second.b),
                              paint.color.a * mark.opacity}));
        }
    }
    return tile;
}

}

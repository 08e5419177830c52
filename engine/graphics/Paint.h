#pragma once

#include "engine/base/Type.h"
#include "engine/graphics/Picture.h"

namespace tess {

enum class Pattern : uint8_t {
    plain,
    bricks,
    planks,
    slabs,
    blocks,
    grass,
    plates,
    stripes,
    leaves,
    glass,
    stones,
    bark,
    rings,
    fringe,    // along the upper edge
    ripples,
    crate,
    grating,
    fence    // with holes
};
inline EnumNames enumNames(Pattern) {
    return {{"plain", 0},  {"bricks", 1},  {"planks", 2},   {"slabs", 3},  {"blocks", 4},   {"grass", 5},
            {"plates", 6}, {"stripes", 7}, {"leaves", 8},   {"glass", 9},  {"stones", 10},  {"bark", 11},
            {"rings", 12}, {"fringe", 13}, {"ripples", 14}, {"crate", 15}, {"grating", 16}, {"fence", 17}};
}

// The surface of one square metre: two close colours, a little noise and a simple pattern.
struct Paint {
    std::string name;
    Color color{};
    Color second{0, 0, 0, 0};    // colour of joints, gaps and blades; clear: a darker first colour
    Pattern pattern = Pattern::plain;
    float noise = 0.04f;
    float glow = 0;    // 1: the surface shines in the dark

    static void describe(Describe<Paint>& paint);
};

inline constexpr int pixelsPerMetre = 16;
Picture paintTile(const Paint& paint);

}

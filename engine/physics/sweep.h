#pragma once

#include "engine/base/maths.h"

#include <cstdint>
#include <optional>
#include <span>

namespace tess {

struct Capsule {
    Vector3 low{0}, high{0};    // centres of its ends
    float radius = 0;

    Capsule operator+(Vector3 way) const { return {low + way, high + way, radius}; }
};

// Something a capsule can run into: a triangle that is solid from its front side or, without a normal, another capsule
// from a to b.
struct Obstacle {
    Vector3 a, b, c;
    Vector3 normal{0};
    float radius = 0;
    uint32_t owner = 0;    // the caller's number for whose it is

    static Obstacle triangle(Vector3 a, Vector3 b, Vector3 c);
    static Obstacle capsule(Vector3 a, Vector3 b, float radius) { return {a, b, b, Vector3(0), radius}; }
    bool isTriangle() const { return normal != Vector3(0); }
};

// The box around the way of a capsule, to leave out quickly what it can't touch.
struct Reach {
    explicit Reach(const Capsule& capsule, Vector3 way = Vector3(0), float beyond = 0);
    bool contains(const Obstacle& obstacle) const;
    Vector3 low, high;
};

struct Gap {
    float width;       // between the surfaces; negative when they overlap
    Vector3 normal;    // from the obstacle to the capsule
};
Gap gapBetween(const Capsule& capsule, const Obstacle& obstacle);

struct SweepHit {
    float part;    // of the way
    Vector3 normal;
    const Obstacle* obstacle;
};
// The first obstacle on a straight way. Those that the capsule leaves or slides along don't count.
std::optional<SweepHit> sweep(const Capsule& capsule, Vector3 way, std::span<const Obstacle> obstacles);

}

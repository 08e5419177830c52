#pragma once

#include "engine/base/maths.h"

#include <random>

namespace tess {

// A source of random numbers: the same seed gives the same game. Secrets come from randomBytes() instead.
class Random {
public:
    Random();    // seeded anew each time
    explicit Random(uint32_t seed) : engine_(seed) {}
    void seed(uint32_t seed) { engine_.seed(seed); }

    int whole(int from, int below);         // `from` itself when there is nothing between them
    float between(float from, float to);    // both ends included
    Vector3 inSphere();                     // of radius 1
    Vector3 onSphere();

private:
    std::mt19937 engine_;
};

// The one that all game code shares.
Random& dice();

inline int randomInt(int from, int below) { return dice().whole(from, below); }
inline float randomFloat(float from, float to) { return dice().between(from, to); }

// One of several things; there has to be one.
const auto& anyOf(const auto& choices) { return choices[static_cast<size_t>(randomInt(0, static_cast<int>(choices.size())))]; }

}

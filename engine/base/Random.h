#pragma once

#include "engine/base/maths.h"

#include <random>

namespace tess {

// A source of random numbers: the same seed gives the same numbers. Use randomBytes() for secrets.
class Random {
public:
    Random();    // starts with a random seed
    explicit Random(uint32_t seed) : engine_(seed) {}
    void seed(uint32_t seed) { engine_.seed(seed); }

    int whole(int from, int below);         // `below` is excluded; returns `from` when the range is empty
    float between(float from, float to);    // both ends included
    Vector3 inSphere();                     // a point within a sphere of radius 1
    Vector3 onSphere();

private:
    std::mt19937 engine_;
};

// The source that all game code shares.
Random& dice();

inline int randomInt(int from, int below) { return dice().whole(from, below); }
inline float randomFloat(float from, float to) { return dice().between(from, to); }

// A random item of `choices`, which must not be empty.
const auto& anyOf(const auto& choices) {
    return choices[static_cast<size_t>(randomInt(0, static_cast<int>(choices.size())))];
}

}

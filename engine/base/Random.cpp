#include "engine/base/Random.h"

#include <numbers>

namespace tess {

Random::Random() : engine_(std::random_device()()) {}

int Random::whole(int from, int below) {
    if (below <= from) return from;
    uint64_t count = static_cast<uint64_t>(int64_t(below) - from);
    return static_cast<int>(from + static_cast<int64_t>(engine_() * count >> 32));
}

float Random::between(float from, float to) {
    constexpr uint32_t steps = (1 << 24) - 1;    // a float holds all these numbers exactly
    double part = static_cast<double>(engine_() >> 8) / steps;
    return static_cast<float>(from + (static_cast<double>(to) - from) * part);
}

Vector3 Random::onSphere() {
    float height = between(-1, 1), turn = between(0, 2 * std::numbers::pi_v<float>);
    float radius = std::sqrt(1 - height * height);
    return {radius * std::cos(turn), height, radius * std::sin(turn)};
}

Vector3 Random::inSphere() { return onSphere() * std::cbrt(between(0, 1)); }

Random& dice() {
    static Random dice;
    return dice;
}

}

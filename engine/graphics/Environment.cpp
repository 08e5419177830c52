#include "engine/graphics/Environment.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace tess {

namespace {

struct Hour {
    float hour;
    Color shade, sun, horizon, zenith;
};

constexpr Hour hours[] = {
    {0, {0.10f, 0.13f, 0.26f}, {0.42f, 0.50f, 0.76f}, {0.13f, 0.18f, 0.33f}, {0.03f, 0.05f, 0.13f}},
    {5, {0.14f, 0.17f, 0.32f}, {0.48f, 0.54f, 0.78f}, {0.30f, 0.32f, 0.48f}, {0.07f, 0.11f, 0.25f}},
    {6.5f, {0.32f, 0.34f, 0.52f}, {1.06f, 0.84f, 0.70f}, {0.99f, 0.80f, 0.66f}, {0.34f, 0.50f, 0.80f}},
    {9, {0.34f, 0.40f, 0.56f}, {1.16f, 1.06f, 0.90f}, {0.78f, 0.88f, 0.96f}, {0.30f, 0.58f, 0.90f}},
    {16, {0.34f, 0.40f, 0.56f}, {1.16f, 1.06f, 0.90f}, {0.78f, 0.88f, 0.96f}, {0.30f, 0.58f, 0.90f}},
    {18.5f, {0.36f, 0.34f, 0.52f}, {1.10f, 0.82f, 0.58f}, {0.99f, 0.74f, 0.54f}, {0.30f, 0.41f, 0.72f}},
    {20.5f, {0.16f, 0.18f, 0.34f}, {0.50f, 0.54f, 0.78f}, {0.38f, 0.32f, 0.46f}, {0.08f, 0.11f, 0.26f}},
    {24, {0.10f, 0.13f, 0.26f}, {0.42f, 0.50f, 0.76f}, {0.13f, 0.18f, 0.33f}, {0.03f, 0.05f, 0.13f}},
};

std::vector<Environment*> live;

}

void Environment::describe(Describe<Environment>& environment) {
    environment.property("hour", &Environment::hour, &Environment::setHour)
        .field("shade", &Environment::shade)
        .field("sun", &Environment::sun)
        .field("horizon", &Environment::horizon)
        .field("zenith", &Environment::zenith)
        .field("clouds", &Environment::clouds)
        .field("fog", &Environment::fog)
        .field("fogColor", &Environment::fogColor)
        .field("fogDensity", &Environment::fogDensity);
}

Environment& Environment::current() {
    static Environment day;
    return live.empty() ? day : *live.back();
}

void Environment::enabled() { live.push_back(this); }
void Environment::disabled() { std::erase(live, this); }

void Environment::setHour(float hour) {
    hour_ = repeat(hour, 24);
    const Hour* next =
        std::find_if(std::begin(hours) + 1, std::end(hours) - 1, [&](const Hour& one) { return one.hour > hour_; });
    const Hour &from = next[-1], &to = *next;
    float t = (hour_ - from.hour) / (to.hour - from.hour);
    // These colours aren't clamped, since sunlight is a little brighter than white.
    shade = lerp(from.shade, to.shade, t);
    sun = lerp(from.sun, to.sun, t);
    horizon = fogColor = lerp(from.horizon, to.horizon, t);
    zenith = lerp(from.zenith, to.zenith, t);
}

}

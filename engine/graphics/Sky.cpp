#include "engine/graphics/Sky.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Environment.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float cellSize = 14, cloudHeight = 70, thickness = 5, wind = 0.8f;

Vector3 rgb(const Color& color) { return {color.r, color.g, color.b}; }
Color32 bytes(Vector3 color, float alpha = 1) { return toBytes({color.r, color.g, color.b, alpha}); }

// Smooth noise from 0 to 1 that is always the same for a cell.
float cloudiness(glm::ivec2 cell) {
    auto wave = [&](float x, float y, float shift) { return std::sin(cell.x * x + cell.y * y + shift); };
    float sum = wave(0.37f, 0.21f, 0) + wave(-0.19f, 0.43f, 1.7f) + wave(0.61f, -0.53f, 4.1f) * 0.6f +
                wave(1.3f, 1.1f, 0.4f) * 0.45f;
    return sum / 6.1f + 0.5f;
}

// The sun rises at six and sets at eighteen; the moon is up in between.
struct Luminary {
    bool isSun;
    float height;    // from 0 at the horizon to 1
    Quaternion heading;
    explicit Luminary(float hour) : isSun(hour > 5.5f && hour < 18.5f) {
        const float way = isSun ? (hour - 5.5f) / 13 : repeat(hour - 18.5f, 24) / 11;
        height = std::sin(way * glm::pi<float>());
        heading = rotationFromAngles({-8 - height * 48, 45 - (way - 0.5f) * 60, 0});
    }
};

}

void Sky::make(const Environment& environment, Vector3 place, float farPlane) {
    const Color &low = environment.horizon, &high = environment.zenith;
    std::array<float, 12> dome = {low.r, low.g, low.b, high.r, high.g, high.b, farPlane, environment.hour()};
    if (dome != domeOf_) {
        domeOf_ = dome;
        makeDome(environment, farPlane * 0.95f);
    }
    Vector2 drift = Vector2(place.x, place.z) + Vector2(gameTime() * wind, 0);
    glm::ivec2 cell(glm::floor(drift / cellSize));
    Vector2 inCell = drift - Vector2(cell) * cellSize;
    cloudPlace_ = {-inCell.x, std::max(cloudHeight - place.y, 12.f), -inCell.y};
    std::array<float, 12> clouds = {float(cell.x),
                                    float(cell.y),
                                    environment.clouds,
                                    environment.sun.r,
                                    environment.sun.g,
                                    environment.sun.b,
                                    low.r,
                                    low.g,
                                    low.b,
                                    farPlane};
    if (clouds != cloudsOf_) {
        cloudsOf_ = clouds;
        makeClouds(environment, cell, std::min(farPlane * 0.8f, 330.f));
    }
}

void Sky::makeDome(const Environment& environment, float radius) {
    constexpr int turns = 24;
    constexpr float heights[] = {0, 3, 7, 12, 18, 25, 35, 90};
    dome_.clear();
    const Vector3 horizon = rgb(environment.horizon), zenith = rgb(environment.zenith), sun = rgb(environment.sun);
    const Luminary luminary(environment.hour());
    const Vector3 towards = luminary.heading * forward;
    const float glow = luminary.isSun ? 0.8f * std::pow(1 - luminary.height, 2.f) : 0;    // of the air around a low sun
    auto corner = [&](float height, int turn) {
        float angle = turn * 2 * glm::pi<float>() / turns, rise = glm::radians(height);
        Vector3 direction(std::sin(angle) * std::cos(rise), std::sin(rise), std::cos(angle) * std::cos(rise));
        Vector3 air = glm::mix(horizon, zenith, std::pow(clamp01(direction.y / 0.55f), 0.85f));
        float nearness = std::pow(std::max(glm::dot(direction, towards), 0.f), 5.f);
        return BatchVertex{direction * radius, {}, bytes(glm::mix(air, sun, nearness * glow))};
    };
    for (size_t ring = 0; ring + 1 < std::size(heights); ++ring) {
        for (int turn = 0; turn < turns; ++turn)
            dome_.add({corner(heights[ring], turn), corner(heights[ring + 1], turn), corner(heights[ring + 1], turn + 1),
                       corner(heights[ring], turn + 1)});
    }

    auto disc = [&](float size, Vector3 color, float alpha) {
        std::array<BatchVertex, 4> corners;
        for (int i = 0; i < 4; ++i) {
            Vector3 place((i == 2 || i == 3) * 2 - 1, (i == 1 || i == 2) * 2 - 1, 0);
            corners[i] = {luminary.heading * (place * size + forward) * radius * 0.99f, {}, bytes(color, alpha)};
        }
        dome_.add(corners);
    };
    if (luminary.isSun) {
        const Vector3 color = glm::mix(sun, Vector3(1), 0.5f);
        disc(0.075f, color, 0.22f);
        disc(0.052f, color, 1);
    } else {
        disc(0.03f, {0.85f, 0.9f, 1}, 0.9f);
    }
}

void Sky::makeClouds(const Environment& environment, glm::ivec2 cell, float reach) {
    clouds_.clear();
    if (environment.clouds <= 0) return;
    int cells = int(reach / cellSize);
    float needed = 1 - environment.clouds;
    auto isCloud = [&](int x, int z) { return cloudiness(cell + glm::ivec2(x, z)) > needed; };
    Vector3 sun = rgb(environment.sun);
    float brightness = (sun.r + sun.g + sun.b) / 3;
    Vector3 top = glm::mix(sun, Vector3(brightness), 0.5f) * (0.2f + 0.8f * brightness),
            below = glm::mix(top, rgb(environment.horizon), 0.45f);
    auto add = [&](const std::array<Vector3, 4>& places, Vector3 color) {
        std::array<BatchVertex, 4> corners;
        for (int i = 0; i < 4; ++i) {
            float far = glm::length(Vector2(places[i].x, places[i].z)) / reach;
            corners[i] = {places[i], {}, bytes(color, 0.85f * clamp01((1 - far) * 2.2f))};
        }
        clouds_.add(corners);
    };
    for (int z = -cells; z < cells; ++z) {
        for (int x = -cells; x < cells; ++x) {
            if (!isCloud(x, z)) continue;
            float left = x * cellSize, right = left + cellSize, near = z * cellSize, far = near + cellSize;
            add({Vector3(left, 0, near), {left, 0, far}, {right, 0, far}, {right, 0, near}}, below);
            // Only the sides that can be seen from the camera, which is below and in the middle.
            if (x > 0 && !isCloud(x - 1, z))
                add({Vector3(left, 0, near), {left, thickness, near}, {left, thickness, far}, {left, 0, far}}, top);
            if (x < 0 && !isCloud(x + 1, z))
                add({Vector3(right, 0, near), {right, thickness, near}, {right, thickness, far}, {right, 0, far}}, top);
            if (z > 0 && !isCloud(x, z - 1))
                add({Vector3(left, 0, near), {left, thickness, near}, {right, thickness, near}, {right, 0, near}}, top);
            if (z < 0 && !isCloud(x, z + 1))
                add({Vector3(left, 0, far), {left, thickness, far}, {right, thickness, far}, {right, 0, far}}, top);
        }
    }
}

}

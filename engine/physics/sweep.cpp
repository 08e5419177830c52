#include "engine/physics/sweep.h"

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

// How deep a capsule must get into an obstacle for it to be one. The faces on which it stands or leans are nearer than this
// all the time, and so are their neighbours.
constexpr float deep = 2e-4f;

struct Pair {
    Vector3 onFirst, onSecond;
};

// The nearest points of two lines from a to b and from c to d.
Pair nearest(Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
    Vector3 first = b - a, second = d - c, offset = a - c;
    float firstSquare = glm::dot(first, first), secondSquare = glm::dot(second, second);
    float secondOffset = glm::dot(second, offset);
    float s = 0, t = 0;
    if (firstSquare < 1e-12f) {
        t = secondSquare < 1e-12f ? 0 : std::clamp(secondOffset / secondSquare, 0.f, 1.f);
    } else {
        float firstOffset = glm::dot(first, offset);
        if (secondSquare < 1e-12f) {
            s = std::clamp(-firstOffset / firstSquare, 0.f, 1.f);
        } else {
            float both = glm::dot(first, second);
            float slant = firstSquare * secondSquare - both * both;
            if (slant > 1e-9f * firstSquare * secondSquare)
                s = std::clamp((both * secondOffset - firstOffset * secondSquare) / slant, 0.f, 1.f);
            t = (both * s + secondOffset) / secondSquare;
            if (t < 0 || t > 1) {
                t = std::clamp(t, 0.f, 1.f);
                s = std::clamp((both * t - firstOffset) / firstSquare, 0.f, 1.f);
            }
        }
    }
    return {a + first * s, c + second * t};
}

bool isAbove(const Obstacle& triangle, Vector3 point) {
    const Vector3 &a = triangle.a, &b = triangle.b, &c = triangle.c, &n = triangle.normal;
    return glm::dot(glm::cross(b - a, point - a), n) >= 0 && glm::dot(glm::cross(c - b, point - b), n) >= 0 &&
           glm::dot(glm::cross(a - c, point - c), n) >= 0;
}

Gap gapBetween(const Pair& pair, float radius, Vector3 normalWhenNone) {
    Vector3 way = pair.onFirst - pair.onSecond;
    float distance = glm::length(way);
    return {distance - radius, distance > 1e-6f ? way / distance : normalWhenNone};
}

}

Obstacle Obstacle::triangle(Vector3 a, Vector3 b, Vector3 c) { return {a, b, c, normalized(glm::cross(b - a, c - a))}; }

Reach::Reach(const Capsule& capsule, Vector3 way, float beyond)
    : low(glm::min(capsule.low, capsule.high) + glm::min(way, Vector3(0)) - (capsule.radius + beyond)),
      high(glm::max(capsule.low, capsule.high) + glm::max(way, Vector3(0)) + (capsule.radius + beyond)) {}

bool Reach::contains(const Obstacle& obstacle) const {
    Vector3 obstacleLow = glm::min(glm::min(obstacle.a, obstacle.b), obstacle.c) - obstacle.radius;
    Vector3 obstacleHigh = glm::max(glm::max(obstacle.a, obstacle.b), obstacle.c) + obstacle.radius;
    return obstacleLow.x <= high.x && obstacleLow.y <= high.y && obstacleLow.z <= high.z && low.x <= obstacleHigh.x &&
           low.y <= obstacleHigh.y && low.z <= obstacleHigh.z;
}

Gap gapBetween(const Capsule& capsule, const Obstacle& obstacle) {
    if (!obstacle.isTriangle())
        return gapBetween(nearest(capsule.low, capsule.high, obstacle.a, obstacle.b), capsule.radius + obstacle.radius, up);

    float low = glm::dot(capsule.low - obstacle.a, obstacle.normal),
          high = glm::dot(capsule.high - obstacle.a, obstacle.normal);
    if (low < 0 && high < 0) return {INFINITY, Vector3(0)};
    if (low < 0 || high < 0) {
        Vector3 crossing = capsule.low + (capsule.high - capsule.low) * (low / (low - high));
        if (isAbove(obstacle, crossing)) return {std::min(low, high) - capsule.radius, obstacle.normal};
    } else {
        Vector3 end = low < high ? capsule.low : capsule.high;
        if (isAbove(obstacle, end)) return {std::min(low, high) - capsule.radius, obstacle.normal};
    }
    Gap best{INFINITY, Vector3(0)};
    const Vector3* corners[] = {&obstacle.a, &obstacle.b, &obstacle.c, &obstacle.a};
    for (int i = 0; i < 3; ++i) {
        Gap gap =
            gapBetween(nearest(capsule.low, capsule.high, *corners[i], *corners[i + 1]), capsule.radius, obstacle.normal);
        if (gap.width < best.width) best = gap;
    }
    return best;
}

// The gap to a convex obstacle is a convex function of the way, so Newton's steps towards a certain depth come ever closer
// and never pass it.
std::optional<SweepHit> sweep(const Capsule& capsule, Vector3 way, std::span<const Obstacle> obstacles) {
    SweepHit first{1, Vector3(0), nullptr};
    if (glm::dot(way, way) < 1e-14f) return {};
    Reach reach(capsule, way);
    for (const Obstacle& obstacle : obstacles) {
        if (!reach.contains(obstacle)) continue;
        float part = 0;
        for (int step = 0; step < 16; ++step) {
            Gap gap = gapBetween(capsule + way * part, obstacle);
            float approach = -glm::dot(gap.normal, way);
            if (approach <= 0) break;
            if (gap.width <= -deep / 2) {
                part = std::max(part + gap.width / approach, 0.f);    // back to where they touched
                if (part < first.part) first = {part, gap.normal, &obstacle};
                break;
            }
            part += (gap.width + deep) / approach;
            if (part > first.part + deep / approach) break;
        }
    }
    if (!first.obstacle) return {};
    return first;
}

}

#include "engine/base/maths.h"

#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>

namespace tess {

namespace {

constexpr float degreesPerRadian = 57.29577951308232f;

float circle(float degrees) {
    float angle = repeat(degrees, 360);
    return angle > 359.9999f ? 0 : angle;    // a rounding error just below a full turn reads as 0
}

}

Color32 toBytes(Color color) {
    auto byte = [](float channel) { return static_cast<uint8_t>(clamp01(channel) * 255); };
    return {byte(color.r), byte(color.g), byte(color.b), byte(color.a)};
}

Color toFloats(Color32 color) { return {color.r / 255.f, color.g / 255.f, color.b / 255.f, color.a / 255.f}; }

Color lerp(Color a, Color b, float t) {
    return {lerp(a.r, b.r, t), lerp(a.g, b.g, t), lerp(a.b, b.b, t), lerp(a.a, b.a, t)};
}

bool Rect::contains(Vector2 point) const {
    return point.x >= x && point.x < x + width && point.y >= y && point.y < y + height;
}

bool Bounds::contains(Vector3 point) const { return nearest(point) == point; }
Vector3 Bounds::nearest(Vector3 point) const { return glm::clamp(point, min(), max()); }
Bounds Bounds::with(Vector3 point) const { return between(glm::min(min(), point), glm::max(max(), point)); }

Quaternion rotationFromAngles(Vector3 degrees) {
    return rotationAbout(up, degrees.y) * rotationAbout(right, degrees.x) * rotationAbout(forward, degrees.z);
}

Vector3 anglesOf(Quaternion rotation) {
    Vector3 x = rotation * right, y = rotation * up, z = rotation * forward;
    float pitch = std::asin(std::clamp(-z.y, -1.f, 1.f)) * degreesPerRadian;
    if (std::abs(z.y) > 0.99999f) return {circle(pitch), circle(std::atan2(-x.z, x.x) * degreesPerRadian), 0};
    return {circle(pitch), circle(std::atan2(z.x, z.z) * degreesPerRadian), circle(std::atan2(x.y, y.y) * degreesPerRadian)};
}

Quaternion rotationAbout(Vector3 axis, float degrees) {
    return glm::angleAxis(degrees / degreesPerRadian, normalized(axis));
}

Quaternion lookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = normalized(forward);
    if (z == zero) return noRotation;
    Vector3 x = glm::cross(normalized(up), z);
    if (glm::dot(x, x) < 1e-10f) return rotationBetween(tess::forward, z);
    x = normalized(x);
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Quaternion rotationBetween(Vector3 from, Vector3 to) {
    Vector3 a = normalized(from), b = normalized(to);
    float cosine = glm::dot(a, b);
    if (cosine < -0.999999f) {
        Vector3 axis = glm::cross(a, std::abs(a.y) < 0.9f ? up : right);
        return rotationAbout(axis, 180);
    }
    return glm::normalize(Quaternion(1 + cosine, glm::cross(a, b)));
}

float lerp(float a, float b, float t) { return a + (b - a) * clamp01(t); }
Vector3 lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * clamp01(t); }
Quaternion slerp(Quaternion a, Quaternion b, float t) { return glm::slerp(a, b, clamp01(t)); }
Quaternion nlerp(Quaternion a, Quaternion b, float t) {
    t = clamp01(t);
    return glm::normalize(a * (1 - t) + b * (glm::dot(a, b) < 0 ? -t : t));
}
float lerpAngle(float a, float b, float t) { return a + angleDifference(a, b) * clamp01(t); }

float angleDifference(float from, float to) {
    float turn = repeat(to - from, 360);
    return turn > 180 ? turn - 360 : turn;
}

float angleBetween(Vector3 a, Vector3 b) {
    float lengths = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    return lengths < 1e-15f ? 0 : std::acos(std::clamp(glm::dot(a, b) / lengths, -1.f, 1.f)) * degreesPerRadian;
}

float angleBetween(Quaternion a, Quaternion b) {
    return 2 * std::acos(std::min(std::abs(glm::dot(a, b)), 1.f)) * degreesPerRadian;
}

float yawOf(Vector3 direction) { return std::atan2(direction.x, direction.z) * degreesPerRadian; }

float moveTowards(float from, float to, float step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

Vector3 moveTowards(Vector3 from, Vector3 to, float step) {
    float distance = glm::length(to - from);
    return distance <= step || distance == 0 ? to : from + (to - from) * (step / distance);
}

float moveTowardsAngle(float from, float to, float step) {
    float turn = angleDifference(from, to);
    return std::abs(turn) <= step ? to : from + std::copysign(step, turn);
}

Quaternion rotateTowards(Quaternion from, Quaternion to, float degrees) {
    float turn = angleBetween(from, to);
    return turn <= degrees || turn == 0 ? to : slerp(from, to, degrees / turn);
}

float clamp01(float value) { return std::clamp(value, 0.f, 1.f); }
float rounded(float value) { return std::nearbyint(value); }
int roundedToInt(float value) { return static_cast<int>(std::nearbyint(value)); }
float repeat(float value, float length) { return std::clamp(value - std::floor(value / length) * length, 0.f, length); }
float pingPong(float value, float length) { return length - std::abs(repeat(value, length * 2) - length); }

Vector3 normalized(Vector3 v) {
    float length = glm::length(v);
    return length > 1e-12f ? v / length : zero;
}

Vector3 projectOnPlane(Vector3 v, Vector3 normal) {
    float square = glm::dot(normal, normal);
    return square < 1e-12f ? v : v - normal * (glm::dot(v, normal) / square);
}

Matrix4 poseMatrix(Vector3 position, Quaternion rotation, Vector3 scale) {
    glm::mat3 turn = glm::mat3_cast(rotation);
    return Matrix4(Vector4(turn[0] * scale.x, 0), Vector4(turn[1] * scale.y, 0), Vector4(turn[2] * scale.z, 0),
                   Vector4(position, 1));
}

}

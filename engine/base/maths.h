#pragma once

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

// The world is left-handed: x right, y up, z forward. One unit is a metre and a cube. Angles are degrees; a positive
// turn about y goes right, a negative one about x looks up.
namespace tess {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;
using Quaternion = glm::quat;

inline constexpr Vector3 right{1, 0, 0}, up{0, 1, 0}, forward{0, 0, 1};
inline constexpr Vector3 zero{0}, one{1};
inline constexpr Quaternion noRotation{1, 0, 0, 0};

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    friend bool operator==(const Color&, const Color&) = default;
};
struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;
    friend bool operator==(const Color32&, const Color32&) = default;
};
Color32 toBytes(Color color);    // each channel clamped, times 255, truncated
Color toFloats(Color32 color);
Color lerp(Color a, Color b, float t);

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    bool contains(Vector2 point) const;
    friend bool operator==(const Rect&, const Rect&) = default;
};

struct Bounds {
    Vector3 center{0};
    Vector3 size{0};
    Vector3 min() const { return center - size * 0.5f; }
    Vector3 max() const { return center + size * 0.5f; }
    static Bounds between(Vector3 low, Vector3 high) { return {(low + high) * 0.5f, high - low}; }
    bool contains(Vector3 point) const;
    Vector3 nearest(Vector3 point) const;    // the point itself when the box contains it
    Bounds with(Vector3 point) const;
    friend bool operator==(const Bounds&, const Bounds&) = default;
};

// Euler angles are applied about z, then x, then y. Angles that are read back lie between 0 and 360.
Quaternion rotationFromAngles(Vector3 degrees);
Vector3 anglesOf(Quaternion rotation);
Quaternion rotationAbout(Vector3 axis, float degrees);
Quaternion lookRotation(Vector3 forward, Vector3 up = tess::up);    // the shortest turn where `forward` is parallel to `up`
Quaternion rotationBetween(Vector3 from, Vector3 to);

// These functions clamp t to 0..1.
float lerp(float a, float b, float t);
Vector3 lerp(Vector3 a, Vector3 b, float t);
Quaternion slerp(Quaternion a, Quaternion b, float t);
Quaternion nlerp(Quaternion a, Quaternion b, float t);
float lerpAngle(float a, float b, float t);    // takes the shorter way round

float angleDifference(float from, float to);    // smallest signed turn, -180 to 180
float angleBetween(Vector3 a, Vector3 b);
float angleBetween(Quaternion a, Quaternion b);
float yawOf(Vector3 direction);    // atan2(x, z)

float moveTowards(float from, float to, float step);
Vector3 moveTowards(Vector3 from, Vector3 to, float step);
float moveTowardsAngle(float from, float to, float step);
Quaternion rotateTowards(Quaternion from, Quaternion to, float degrees);

float clamp01(float value);
float rounded(float value);    // halves go to the next even integer
int roundedToInt(float value);
float repeat(float value, float length);    // brings a value into 0..length, negative ones too
float pingPong(float value, float length);
Vector3 normalized(Vector3 v);    // a zero vector stays zero
Vector3 projectOnPlane(Vector3 v, Vector3 normal);

Matrix4 poseMatrix(Vector3 position, Quaternion rotation, Vector3 scale);

}

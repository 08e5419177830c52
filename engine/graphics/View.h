#pragma once

#include "engine/base/maths.h"

#include <array>

namespace tess {

struct Ray {
    Vector3 origin{0};
    Vector3 direction = forward;    // length 1
    Vector3 at(float distance) const { return origin + direction * distance; }
};

// The position and view of a camera, as plain numbers.
struct View {
    View() = default;
    View(const Matrix4& fromWorld, const Matrix4& projection, Vector3 position, Vector3 forward);

    // Leads from the world to clip space, the cube from −1 to 1.
    Matrix4 toClip{1};
    Vector3 position{0};
    Vector3 forward = tess::forward;
    bool isOrthographic = false;
    std::array<Vector4, 6> planes;    // borders of the visible space, with their positive sides inwards

    bool sees(const Bounds& bounds) const;
    float depthOf(Vector3 point) const { return glm::dot(point - position, forward); }
};

Matrix4 perspective(float fieldOfView, float aspect, float near, float far);    // from bottom to top, in degrees
Matrix4 orthographic(float halfHeight, float aspect, float near, float far);
Bounds transformed(const Bounds& bounds, const Matrix4& place);    // the upright box around the transformed one

}

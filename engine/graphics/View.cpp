#include "engine/graphics/View.h"

#include <glm/gtc/matrix_transform.hpp>

namespace tess {

View::View(const Matrix4& fromWorld, const Matrix4& projection, Vector3 position, Vector3 forward)
    : toClip(projection * fromWorld), position(position), forward(forward), isOrthographic(projection[2][3] == 0) {
    Matrix4 rows = glm::transpose(toClip);
    for (int axis = 0; axis < 3; ++axis) {
        planes[axis * 2] = rows[3] + rows[axis];
        planes[axis * 2 + 1] = rows[3] - rows[axis];
    }
}

bool View::sees(const Bounds& bounds) const {
    Vector3 half = bounds.size * 0.5f;
    for (const Vector4& plane : planes) {
        Vector3 normal(plane);
        if (glm::dot(normal, bounds.center) + glm::dot(glm::abs(normal), half) + plane.w < 0) return false;
    }
    return true;
}

Matrix4 perspective(float fieldOfView, float aspect, float near, float far) {
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, near, far);
}

Matrix4 orthographic(float halfHeight, float aspect, float near, float far) {
    return glm::orthoLH_NO(-halfHeight * aspect, halfHeight * aspect, -halfHeight, halfHeight, near, far);
}

Bounds transformed(const Bounds& bounds, const Matrix4& place) {
    Matrix4 sizes(glm::abs(place[0]), glm::abs(place[1]), glm::abs(place[2]), Vector4(0));
    return {Vector3(place * Vector4(bounds.center, 1)), Vector3(sizes * Vector4(bounds.size, 0))};
}

}

#pragma once

// Only for this folder: others see no type of the physics library.

#include "engine/base/maths.h"

#include <btBulletDynamicsCommon.h>

namespace tess {

inline btVector3 toBullet(Vector3 v) { return {v.x, v.y, v.z}; }
inline Vector3 fromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
inline btQuaternion toBullet(Quaternion q) { return {q.x, q.y, q.z, q.w}; }
inline Quaternion fromBullet(const btQuaternion& q) { return {q.w(), q.x(), q.y(), q.z()}; }

// Where a shape stands: turned, then moved. Its scale is part of the shape.
struct Place {
    glm::mat3 turn{1};
    Vector3 position{0};

    Vector3 toWorld(Vector3 point) const { return turn * point + position; }
    Vector3 toLocal(Vector3 point) const { return (point - position) * turn; }
    Vector3 directionToWorld(Vector3 direction) const { return turn * direction; }
    Vector3 directionToLocal(Vector3 direction) const { return direction * turn; }
    friend bool operator==(const Place&, const Place&) = default;
};

inline btTransform toBullet(const Place& place) {
    const glm::mat3& turn = place.turn;
    btMatrix3x3 basis(turn[0].x, turn[1].x, turn[2].x, turn[0].y, turn[1].y, turn[2].y, turn[0].z, turn[1].z, turn[2].z);
    return btTransform(basis, toBullet(place.position));
}

}

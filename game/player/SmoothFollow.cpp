#include "game/player/SmoothFollow.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"

#include <algorithm>

namespace tess {

namespace {

constexpr LayerMask walls = 511;
constexpr float gap = 0.5f;                 // metres between the camera and a wall behind it
constexpr float halfPicture = 0.2f;         // half width of the camera's near plane in metres, with a margin
constexpr float returnSpeed = 4;            // metres a second back to the wanted place
constexpr float head = 0.5f;                // metres that a head reaches around the eyes
constexpr Vector3 face{0, -0.15f, 0.2f};    // below the peak of a cap

}

void SmoothFollow::describe(Describe<SmoothFollow>& follow) {
    follow.field("mustCamPos", &SmoothFollow::mustCamPos).method("SetPosition", &SmoothFollow::SetPosition);
}

void SmoothFollow::start() {
    initPosition = transform().localPosition();
    initRotation = transform().localRotation();
}

void SmoothFollow::SetTemporaryTransform(const Ref<Object>& other) {
    if (other) temporaryTransform = other;
}

void SmoothFollow::UnsetTemporaryTransform() {
    temporaryTransform = {};
    transform().setLocalPosition(initPosition);
    transform().setLocalRotation(initRotation);
}

void SmoothFollow::lateUpdate() {
    if (temporaryTransform) {
        transform().setPose(temporaryTransform->transform().position(), temporaryTransform->transform().rotation());
        return;
    }
    float wanted = glm::length(mustCamPos);
    if (wanted == 0) {
        distance_ = 0;
        transform().setLocalPosition(Vector3(0));
        return;
    }
    Vector3 direction = mustCamPos / wanted;
    const float room = roomFor(object().parent()->transform().position(), transform().rotation(),
                               transform().directionToWorld(direction), wanted);
    distance_ = std::min(room, distance_ + returnSpeed * frameTime());
    // Where there is no room behind the head, it looks out of the face instead of from inside.
    transform().setLocalPosition(distance_ < head ? face : direction * distance_);
}

// Also keeps the corners of the picture out of walls beside the camera.
float SmoothFollow::roomFor(Vector3 from, Quaternion view, Vector3 direction, float wanted) {
    float room = wanted;
    if (auto hit = physics::raycast(from, direction, wanted + gap, walls)) room = std::min(room, hit->distance - gap);
    for (Vector3 side : {right, -right, up, -up}) {
        auto hit = physics::raycast(from + view * side * halfPicture, direction, wanted + halfPicture, walls);
        if (hit) room = std::min(room, hit->distance - halfPicture);
    }
    return std::max(room, 0.f);
}

}

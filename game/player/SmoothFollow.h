#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Keeps an avatar's camera at the eyes, or behind the shoulder and in front of walls.
class SmoothFollow : public Component {
    COMPONENT(SmoothFollow, Component)

public:
    Vector3 mustCamPos{0};    // wanted position in the frame of the camera's parent
    void SetPosition(Vector3 position) { mustCamPos = position; }

    // Moves the camera along with another object.
    void SetTemporaryTransform(const Ref<Object>& other);
    void UnsetTemporaryTransform();

    // Distance that a camera with this rotation can stand behind a point without looking into a wall.
    static float roomBehind(Vector3 target, Quaternion view, float wanted) {
        return roomFor(target, view, -(view * forward), wanted);
    }

protected:
    void start() override;
    void lateUpdate() override;

private:
    static float roomFor(Vector3 from, Quaternion view, Vector3 direction, float wanted);

    Vector3 initPosition{0};
    Quaternion initRotation = noRotation;
    Ref<Object> temporaryTransform;
    float distance_ = 0;
};

}

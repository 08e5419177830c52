#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Keeps an avatar's camera where it is wanted: in the eyes, or behind the shoulder and never behind a wall.
class SmoothFollow : public Component {
    COMPONENT(SmoothFollow, Component)

public:
    Vector3 mustCamPos{0};    // seen from the mount above the camera
    void SetPosition(Vector3 position) { mustCamPos = position; }

    // Glues it to something else.
    void SetTemporaryTransform(const Ref<Object>& other);
    void UnsetTemporaryTransform();

    // How far a camera may stand behind that point, in a picture that is turned so.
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

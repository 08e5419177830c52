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

protected:
    void start() override;
    void lateUpdate() override;

private:
    float roomFor(Vector3 direction, float wanted) const;

    Vector3 initPosition{0};
    Quaternion initRotation = noRotation;
    Ref<Object> temporaryTransform;
    float distance_ = 0;
};

}

#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Turns around something while the right mouse button is held; the wheel brings it nearer.
class OrbitCamera : public Component {
    COMPONENT(OrbitCamera, Component)

public:
    Ref<Object> target;    // none: a point in front of the camera
    Vector3 targetOffset{0};
    float distance = 5, maxDistance = 20, minDistance = 0.6f;
    float xSpeed = 200, ySpeed = 200;
    int yMinLimit = -80, yMaxLimit = 80;
    int zoomRate = 40;
    float zoomDampening = 5;

protected:
    void enabled() override;
    void lateUpdate() override;

private:
    float xDeg = 0, yDeg = 0;
    float currentDistance = 0, desiredDistance = 0;
    Quaternion rotation = noRotation;
};

}

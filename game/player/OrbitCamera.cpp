#include "game/player/OrbitCamera.h"

#include "engine/input/Input.h"
#include "engine/scene/World.h"

#include <algorithm>
#include <cmath>

namespace tess {

void OrbitCamera::describe(Describe<OrbitCamera>& orbit) {
    orbit.field("target", &OrbitCamera::target)
        .field("targetOffset", &OrbitCamera::targetOffset)
        .field("distance", &OrbitCamera::distance)
        .field("maxDistance", &OrbitCamera::maxDistance)
        .field("minDistance", &OrbitCamera::minDistance)
        .field("xSpeed", &OrbitCamera::xSpeed)
        .field("ySpeed", &OrbitCamera::ySpeed)
        .field("yMinLimit", &OrbitCamera::yMinLimit)
        .field("yMaxLimit", &OrbitCamera::yMaxLimit)
        .field("zoomRate", &OrbitCamera::zoomRate)
        .field("zoomDampening", &OrbitCamera::zoomDampening);
}

void OrbitCamera::enabled() {
    if (!target) {
        target = world().place(std::make_unique<Object>("Cam Target"));
        target->transform().setPosition(transform().position() + transform().forward() * distance);
    }
    distance = currentDistance = desiredDistance = glm::distance(transform().position(), target->transform().position());
    rotation = transform().rotation();
    xDeg = angleBetween(right, transform().right());
    yDeg = angleBetween(up, transform().up());
}

void OrbitCamera::lateUpdate() {
    if (input::held(Key::Mouse1)) {
        xDeg += input::axis("Mouse X") * xSpeed * 0.02f;
        yDeg -= input::axis("Mouse Y") * ySpeed * 0.02f;
        yDeg = std::clamp(std::fmod(yDeg, 360.f), static_cast<float>(yMinLimit), static_cast<float>(yMaxLimit));
        rotation = nlerp(transform().rotation(), rotationFromAngles({yDeg, xDeg, 0}), clamp01(frameTime() * zoomDampening));
        transform().setRotation(rotation);
    }
    desiredDistance -=
        input::axis("Mouse ScrollWheel") * frameTime() * static_cast<float>(zoomRate) * std::abs(desiredDistance);
    desiredDistance = std::clamp(desiredDistance, minDistance, maxDistance);
    currentDistance = lerp(currentDistance, desiredDistance, frameTime() * zoomDampening);
    transform().setPosition(target->transform().position() - (rotation * forward * currentDistance + targetOffset));
}

}

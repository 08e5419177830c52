#include "game/player/FlyCamera.h"

#include "engine/input/Input.h"

#include <algorithm>

namespace tess {

void FlyCamera::describe(Describe<FlyCamera>& fly) {
    fly.field("Speed", &FlyCamera::Speed)
        .field("MouseSensitivity", &FlyCamera::MouseSensitivity)
        .field("InvertMouse", &FlyCamera::InvertMouse);
}

void FlyCamera::start() { input::captureMouse(true); }
void FlyCamera::destroyed() { input::captureMouse(false); }

void FlyCamera::update() {
    if (input::pressed(Key::BackQuote)) input::captureMouse(!input::mouseCaptured());
    if (!input::mouseCaptured()) return;
    auto axis = [](Key plus, Key minus) {
        return static_cast<float>(input::held(plus)) - static_cast<float>(input::held(minus));
    };
    Vector3 way = Vector3(axis(Key::D, Key::A), 0, axis(Key::W, Key::S)) * Speed * frameTime();
    transform().setLocalPosition(transform().localPosition() + Vector3(transform().matrix() * Vector4(way, 0)));
    Vector3 angles = transform().localAngles();
    float pitch = angles.x > 180 ? angles.x - 360 : angles.x;
    pitch -= input::axis("Mouse Y") * MouseSensitivity * (InvertMouse ? -1 : 1);
    transform().setLocalAngles(
        {std::clamp(pitch, -89.9999f, 89.9999f), angles.y + input::axis("Mouse X") * MouseSensitivity, 0});
}

}

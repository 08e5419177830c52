#pragma once

#include "game/vehicles/SimpleCarScript.h"

namespace tess {

// Drives a car with the keyboard alone, to try its wheels: W and S push, A and D steer, Space brakes. This car has no seats,
// and no other client knows of it.
class CarTestScript : public Component {
    COMPONENT(CarTestScript, Component)

public:
    List<CarWheel> wheelsPhys;
    float motorTorque = 10;    // newton metres for each driven wheel

protected:
    void start() override;
    void fixedUpdate() override;
    void update() override;

private:
    List<float> wheelsRotateAngle;    // degrees that each wheel has rolled
};

}

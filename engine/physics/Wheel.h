#pragma once

#include "engine/physics/RigidBody.h"

namespace tess {

// Carries the body above its object on a spring, and drives, brakes and steers it. The object is where the spring begins;
// how it is turned does not matter, the steer angle says it all.
class Wheel : public Component {
    COMPONENT(Wheel, Component)

public:
    Wheel();
    ~Wheel() override;

    float radius = 0.35f;
    float suspensionDistance = 0.3f;    // length of the spring without a load
    float stiffness = 40;               // of the spring, for each kilogram of the body
    float grip = 1.5f;                  // how much of its load it can push sideways and forward

    float motorTorque = 0;    // newton metres; forward is positive
    float brakeTorque = 0;
    float steerAngle = 0;    // degrees to the right

    float rpm() const;
    bool isGrounded() const;
    Vector3 contactPoint() const;    // in the world; below the wheel when it hangs in the air

protected:
    void enabled() override;
    void disabled() override;

private:
    struct Drive;
    std::unique_ptr<Drive> drive_;
};

}

#pragma once

#include "game/referee/Pace.h"
#include "game/vehicles/TransportScript.h"

namespace tess {

class RigidBody;
class Wheel;

// A wheel of a car: its spring and its model.
struct CarWheel {
    Ref<Wheel> wheel;
    Ref<Object> model;
    bool isWheelDriven = true;
    float wheelMaxRotateAngle = 0;    // degrees of its steering lock
    float wheelBrakeTorque = 1000;
    static void describe(Describe<CarWheel>& wheel);
};

// A car. Its driver's client simulates it. Copies simulate it as well and are led towards the position that the driver
// sends.
class SimpleCarScript : public TransportScript {
    COMPONENT(SimpleCarScript, TransportScript)

public:
    List<CarWheel> wheelsPhys;
    float motorTorque = 10;       // newton metres for each driven wheel, while it stands
    float maxRPM = 1000;          // at which the motor pushes no more
    float frictionTorque = 10;    // brakes each wheel while nobody accelerates
    Ref<Object> ruleGO;           // the steering wheel
    float ruleMaxAngle = 30;      // degrees
    float audioPitchKoeff = 1.5f;

    float meanRPM = 0;
    float ruleRotate = 0;    // −1 left to 1 right

protected:
    void created() override;
    void TransportDrive(int place) override;
    void TransportUpdate(int place) override;
    void NetSender() override;

private:
    void DriveCar();
    void setWheels(float throttle, float brake);    // shares of what each can do
    void steer(float wish);
    void slip(bool pushes);
    void setGrip(bool full);
    void turnAbout(float direction);
    void hop(float direction);
    Vector3 wayOut(float direction) const;
    bool standsBeforeCliff(float direction) const;
    float openSide(float direction) const;
    void lookAhead();
    void getUp();
    void knockOver() const;
    void follow();
    void moveHere();
    void park();
    void rest();
    void stayOutOfWalls();
    bool isFree() const;
    void turnWheels();
    bool isInReach(Vector3 place) const;
    bool canReach(Vector3 place);
    void _NS(Vector3 position, Quaternion rotation, Vector3 velocity, Vector3 angularVelocity, float motor, float brake,
             float rule, const CallInfo& info);

    Ref<RigidBody> body_;
    List<float> wheelsRotateAngle;
    Vector3 ruleGOInitRotate{0};

    // The driver's last message, or the car's own motion while this client moves it
    Vector3 newPosition{0}, newVelocity{0}, newSpin_{0};
    Quaternion newRotation = noRotation;
    float toldAt_ = 0;
    bool isLed_ = false;    // another client has moved the car in the last frame
    Pace pace_{0.5};

    Vector3 middle_{0};          // the middle of its body in the last frame
    Vector3 freePosition_{0};    // the last place where no wall was within its body
    Quaternion freeRotation_ = noRotation;

    float lastYaw_ = 0, lookedAsideAt_ = 0;
    List<float> grips_;    // grips of the wheels when the way is free
    float freeSince_ = 0, restsSince_ = 0;
    Vector3 nook_{0};    // the place near which the car is stuck
    float triesSince_ = 0, pushedAt_ = 0;
    int hops_ = 0;
    bool isHeld_ = false;     // an obstacle stops the car
    float lyingSince_ = 0;    // game time since which the car lies on its side or its roof
};

// A bar between two wheels that keeps the car from leaning to one side.
class AntiRollScript : public Component {
    COMPONENT(AntiRollScript, Component)

public:
    Ref<Wheel> WheelL, WheelR;
    float AntiRoll = 5000;    // newtons for the whole way of a spring

protected:
    void fixedUpdate() override;
};

}

/*
 * Puts a car together from a box body and four wheels, then drives it by key events alone. Each
 * hold of a key returns the car's z, so a phase is judged by the place where the one before it
 * ended. All phases share one car and depend on their order.
 */
#include "game/vehicles/CarTestScript.h"

#include "engine/base/Log.h"
#include "engine/input/feed.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

TEST_F(PhysicsTest, ACarOnTheBenchObeysTheKeyboard) {
    setLogEcho(LogEcho::nothing);
    input::feed::reset();
    solid("Ground", {0, -0.5f, 0}).setSize({500, 1, 500});
    BoxCollider& body = solid("Car", {0, 1.2f, 0});
    body.setSize({1.6f, 0.4f, 2.8f});
    Object& car = body.object();
    car.add<RigidBody>().setMass(800);
    CarTestScript& bench = car.add<CarTestScript>();
    bench.motorTorque = 300;
    for (Vector3 place : {Vector3(-0.8f, -0.2f, 1.2f), Vector3(0.8f, -0.2f, 1.2f), Vector3(-0.8f, -0.2f, -1.2f),
                          Vector3(0.8f, -0.2f, -1.2f)}) {
        Object &spring = car.addChild("spring"), &model = car.addChild("wheel");
        spring.transform().setLocalPosition(place);
        model.transform().setLocalPosition(place);
        CarWheel wheel;
        wheel.wheel = spring.add<Wheel>();
        wheel.model = model;
        bench.wheelsPhys.push_back(wheel);
    }
    // The key stays down for the whole run and goes up only after the last frame. Each physics
    // step is followed by a new input frame.
    auto hold = [&](Key key, int frames) {
        input::feed::key(key, true);
        for (int i = 0; i < frames; ++i) {
            step();
            input::feed::beginFrame();
        }
        input::feed::key(key, false);
        return car.transform().position().z;
    };
    hold(Key::C, 50);
    const float there = hold(Key::W, 100);
    EXPECT_GT(there, 2);
    hold(Key::Space, 100);
    // The first 100 frames of Space are for stopping. z is noted 50 frames later, and 50 more may
    // shift it by 0.1 at most.
    const float stands = hold(Key::Space, 50);
    EXPECT_NEAR(hold(Key::Space, 50), stands, 0.1f);
    EXPECT_LT(hold(Key::S, 150), stands - 1);
    setLogEcho(LogEcho::problems);
}

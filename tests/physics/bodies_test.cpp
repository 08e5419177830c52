#include "engine/physics/BodyJoint.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Ragdoll.h"
#include "engine/physics/SphereCollider.h"
#include "engine/physics/Wheel.h"
#include "engine/physics/leading.h"
#include "engine/scene/layers.h"
#include "tests/physics/BlockGround.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

std::vector<std::string> journal;

class ContactWitness : public Component {
    COMPONENT(ContactWitness, Component)

protected:
    void triggerEntered(Collider& other) override { write("enter", other); }
    void triggerStayed(Collider& other) override { write("stay", other); }
    void triggerLeft(Collider& other) override { write("leave", other); }
    void collisionEntered(Collider& other) override { write("hit", other); }

private:
    void write(const char* what, Collider& other) {
        journal.push_back(object().name() + "." + what + ":" + other.object().name());
    }
};

void ContactWitness::describe(Describe<ContactWitness>&) {}

class BodiesTest : public PhysicsTest {
protected:
    BodiesTest() { journal.clear(); }
    // Returns the lines since the last call, sorted, since contacts come in any order.
    std::string takeJournal() {
        std::sort(journal.begin(), journal.end());
        std::string text;
        for (const std::string& line : journal) text += line + " ";
        journal.clear();
        return text;
    }
};

}

TEST_F(BodiesTest, AColliderMovedByItsTransformIsReportedToBothPartners) {
    BoxCollider& zone = solid("zone", {0, 0, 0}, zoneLayer);
    zone.setTrigger(true);
    zone.object().add<ContactWitness>();
    Collider& guest = solid<SphereCollider>("guest", {5, 0, 0});
    guest.object().add<ContactWitness>().setEnabled(false);    // contacts reach disabled components
    step();
    EXPECT_EQ(takeJournal(), "");
    guest.transform().setPosition({0.5f, 0, 0});
    step();
    EXPECT_EQ(takeJournal(), "guest.enter:zone zone.enter:guest ");
    step(2);
    EXPECT_EQ(takeJournal(), "guest.stay:zone guest.stay:zone zone.stay:guest zone.stay:guest ");
    for (float outside : {1.1f, 50.f}) {
        guest.transform().setPosition({0.5f, 0, 0});
        step();
        takeJournal();
        guest.transform().setPosition({outside, 0, 0});
        step();
        EXPECT_EQ(takeJournal(), "guest.leave:zone zone.leave:guest ") << outside;
    }
}

TEST_F(BodiesTest, TriggersReportThesePairs) {
    struct Case {
        const char* what;
        std::function<void(Object& object)> make;
        const char* heard;
    };
    const Case cases[] = {
        {"scenery that never moves", [](Object& object) { object.add<BoxCollider>(); }, ""},
        {"another trigger", [](Object& object) { object.add<BoxCollider>().setTrigger(true), object.add<RigidBody>(); }, ""},
        {"a kinematic body", [](Object& object) { object.add<BoxCollider>(), object.add<RigidBody>().setKinematic(true); },
         "zone.enter:guest "},
        {"a moving body", [](Object& object) { object.add<RigidBody>(), object.add<BoxCollider>(); }, "zone.enter:guest "},
        {"a body that detects no collisions",
         [](Object& object) { object.add<RigidBody>().setDetectsCollisions(false), object.add<BoxCollider>(); }, ""},
    };
    for (const Case& test : cases) {
        BoxCollider& zone = solid("zone", {0, 0, 0}, zoneLayer);
        zone.setTrigger(true);
        zone.object().add<ContactWitness>();
        Object& guest = object("guest", {0, 0, 0});
        test.make(guest);
        step();
        EXPECT_EQ(takeJournal(), test.heard) << test.what;
        destroy(zone.object());
        destroy(guest);
        step();
        takeJournal();
    }
}

TEST_F(BodiesTest, ABodyFallsOnTheGroundAndBothHearOfIt) {
    BoxCollider& ground = solid("ground", {0, -1, 0});
    ground.setSize({10, 2, 10});
    ground.object().add<ContactWitness>();
    RigidBody& ball = solid<SphereCollider>("ball", {0, 2, 0}).object().add<RigidBody>();
    ball.object().add<ContactWitness>();
    step(200);
    EXPECT_EQ(takeJournal(), "ball.hit:ground ground.hit:ball ");
    EXPECT_NEAR(ball.transform().position().y, 0.5f, 0.03f);
    EXPECT_TRUE(ball.isAsleep());

    ball.transform().setPosition({20, 5, 0});    // over no ground
    step(50);
    EXPECT_LT(ball.transform().position().y, 1.5f) << "it woke up and falls";
}

TEST_F(BodiesTest, ACollisionReachesTheBodyOfItsCollider) {
    solid("ground", {0, -1, 0}).setSize({10, 2, 10});
    Object& car = object("car", {0, 1, 0});
    car.add<RigidBody>();
    car.add<ContactWitness>();
    Object& wheel = car.addChild("wheel");
    wheel.add<SphereCollider>();
    wheel.add<ContactWitness>();
    step(60);
    EXPECT_EQ(takeJournal(), "car.hit:ground wheel.hit:ground ");
    wheel.get<SphereCollider>()->setEnabled(false);
    step(50);
    EXPECT_LT(car.transform().position().y, -1) << "without its collider it falls through";
}

TEST_F(BodiesTest, ForcesAndImpulsesMoveABody) {
    RigidBody& body = solid("body", {0, 0, 0}).object().add<RigidBody>();
    body.setUsesGravity(false);
    body.setDrag(0);
    body.setMass(2);
    body.addImpulse({4, 0, 0});
    EXPECT_EQ(body.velocity(), Vector3(2, 0, 0));
    step(50);
    EXPECT_NEAR(body.transform().position().x, 2, 1e-3f);
    body.setVelocity({0, 0, 0});
    body.addForce({0, 100, 0});    // for one step: 100 N * 0.02 s / 2 kg
    step(2);
    EXPECT_NEAR(body.velocity().y, 1, 1e-4f);

    body.setVelocity({0, 0, 0});
    body.addExplosion(1000, body.transform().position() - Vector3(2, 0, 0), 8);
    step();
    EXPECT_NEAR(body.velocity().x, 1000 * 0.75f * fixedStep / 2, 1e-3f);
    body.addExplosion(1000, body.transform().position() + Vector3(0, 0, 9), 8);
    step();
    EXPECT_NEAR(body.velocity().z, 0, 1e-3f) << "beyond the radius";

    body.setAngularVelocity({0, 0, 0});
    body.addImpulseAt({0, 0, 1}, body.transform().position() + Vector3(0.5f, 0, 0));
    step();
    EXPECT_LT(body.angularVelocity().y, -0.1f);    // pushed forward on its right it turns left
    EXPECT_GT(body.transform().angles().y, 180);
}

TEST_F(BodiesTest, ABodySlidesOverTheSeamsOfAMesh) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {60, 0, 6}, BlockGround::cube);
    solid<MeshCollider>("world", {0, 0, 0}, 8).setMesh(blocks.mesh());
    BoxCollider& box = solid("box", {2, 1.16f, 3.3f});
    box.setSize({0.3f, 0.3f, 0.3f});
    RigidBody& body = box.object().add<RigidBody>();
    body.setFriction(0.1f);
    body.setVelocity({8, 0, 0});
    for (int i = 0; i < 100; ++i) {
        step();
        ASSERT_NEAR(box.transform().position().y, 1.15f, 0.02f);
    }
    EXPECT_GT(box.transform().position().x, 14);
    EXPECT_NEAR(box.transform().position().z, 3.3f, 0.02f);
}

TEST_F(BodiesTest, NothingThatIsThrownPassesAMesh) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {6, 0, 6}, BlockGround::cube);
    solid<MeshCollider>("world", {0, 0, 0}, 8).setMesh(blocks.mesh());
    SphereCollider& ball = solid<SphereCollider>("ball", {3, 2.1f, 3});
    ball.setRadius(0.08f);
    RigidBody& body = ball.object().add<RigidBody>();
    for (float speed : {20.f, 60.f, 200.f}) {
        ball.transform().setPosition({3, 2.1f, 3});
        body.setVelocity({0, -speed, 0});
        step(50);
        EXPECT_GT(ball.transform().position().y, 1) << speed;
    }
}

TEST_F(BodiesTest, ABodyIsShownOnItsWayBetweenTwoSteps) {
    RigidBody& body = solid("body", {0, 0, 0}).object().add<RigidBody>();
    body.setUsesGravity(false);
    body.setDrag(0);
    body.setVelocity({50, 0, 0});
    step(2);
    EXPECT_NEAR(body.transform().position().x, 2, 1e-4f);
    physics::showBetween(0.25f);
    EXPECT_NEAR(body.transform().position().x, 1.25f, 1e-4f);
    step();
    EXPECT_NEAR(body.transform().position().x, 3, 1e-4f);
    body.transform().setPosition({7, 0, 0});
    physics::showBetween(0.5f);
    EXPECT_NEAR(body.transform().position().x, 7, 1e-4f) << "it was put there";
}

TEST_F(BodiesTest, AKinematicBodyPushesOthers) {
    solid("ground", {0, -1, 0}).setSize({20, 2, 20});
    RigidBody& box = solid("box", {0, 0.5f, 0}).object().add<RigidBody>();
    RigidBody& door = solid("door", {-3, 1, 0}).object().add<RigidBody>();
    door.setKinematic(true);
    step(150);
    EXPECT_TRUE(box.isAsleep());
    for (int i = 0; i < 100; ++i) {
        door.transform().setPosition(door.transform().position() + Vector3(0.04f, 0, 0));
        step();
    }
    EXPECT_NEAR(door.transform().position().x, 1, 1e-3f);
    EXPECT_GT(box.transform().position().x, 1.9f);
}

TEST_F(BodiesTest, ABodyThatIsMovedByPositionDoesNotPassAWall) {
    solid("wall", {0, 0, 50}).setSize({10, 10, 1});
    RigidBody& rocket = solid<SphereCollider>("rocket", {0, 0, 0}).object().add<RigidBody>();
    rocket.object().add<ContactWitness>();
    rocket.setUsesGravity(false);
    for (int i = 1; i < 8; ++i) rocket.moveTo(rocket.transform().position() + Vector3(0, 0, 10));
    EXPECT_NEAR(rocket.transform().position().z, 49, 1e-3f);
    step(3);
    EXPECT_EQ(takeJournal(), "rocket.hit:wall ");
    rocket.setDetectsCollisions(false);
    rocket.moveTo({0, 0, 60});
    EXPECT_EQ(rocket.transform().position().z, 60);
}

TEST_F(BodiesTest, AJointHoldsAndTurnsWithinItsLimits) {
    // An arm that hangs from a fixed shoulder and may only bend forward.
    Object& shoulder = object("shoulder", {0, 5, 0});
    shoulder.add<RigidBody>().setKinematic(true);
    Object& arm = shoulder.addChild("arm");
    arm.transform().setLocalPosition({0, -0.5f, 0});
    arm.add<BoxCollider>().setSize({0.2f, 0.8f, 0.2f});
    RigidBody& body = arm.add<RigidBody>();
    BodyJoint& hinge = arm.add<BodyJoint>();
    hinge.anchor = {0, 0.5f, 0};
    hinge.low = {-60, 0, 0};    // a negative turn about x lifts what points down to the front
    hinge.high = {0, 0, 0};
    for (float push : {1.f, -1.f}) {
        for (int i = 0; i < 100; ++i) {
            body.addForce({0, 0, push * 100});
            step();
        }
        float angle = angleDifference(0, arm.transform().angles().x);
        EXPECT_NEAR(angle, push > 0 ? -60 : 0, 4);
        EXPECT_LT(glm::distance(arm.transform().pointToWorld({0, 0.5f, 0}), Vector3(0, 5, 0)), 0.03f);
    }
}

TEST_F(BodiesTest, ARagdollTakesItsPoseFromTheBodiesAndFindsBackIntoTheAnimation) {
    solid("ground", {0, -1, 0}).setSize({20, 2, 20});
    Object& figure = object("figure", {0, 0, 0});
    Ragdoll& ragdoll = figure.add<Ragdoll>();
    Object* parent = &figure;
    std::vector<Object*> bones;
    for (float height : {1.f, 0.5f, 0.5f}) {
        Object& bone = parent->addChild("bone");
        bone.transform().setLocalPosition({0, height, 0});
        bone.add<BoxCollider>().setSize({0.3f, 0.4f, 0.3f});
        bone.add<RigidBody>().setKinematic(true);
        if (parent != &figure) bone.add<BodyJoint>().anchor = {0, -0.25f, 0};
        bones.push_back(&bone);
        parent = &bone;
    }
    auto frame = [&] {
        step();
        world.runUpdates();
        for (Object* bone : bones) bone->transform().setLocalAngles({0, 0, 5});    // what an animation does
        world.runPosed();
    };
    auto head = [&] { return bones.back()->transform().position(); };
    frame();
    Vector3 standing = head();
    EXPECT_GT(standing.y, 1.9f);

    ragdoll.setRagdolled(true);
    for (int i = 0; i < 150; ++i) frame();
    EXPECT_LT(head().y, 0.6f);
    EXPECT_LT(glm::distance(head(), bones[1]->transform().position()), 0.55f) << "its joints hold";

    ragdoll.setRagdolled(false);
    Vector3 before = head();
    frame();
    EXPECT_LT(glm::distance(head(), before), 0.2f) << "it does not jump";
    for (int i = 0; i < 30; ++i) frame();
    EXPECT_LT(glm::distance(head(), standing), 1e-3f);
}

namespace {

// A car of 800 kg on flat ground, with its front to the north.
class CarTest : public BodiesTest {
protected:
    CarTest() : chassis(solid("car", {0, 1.2f, 0}, vehicleLayer)), car(chassis.object().add<RigidBody>()) {
        readLayerNames("0 Default\n8 World\n10 Player\n15 Vehicle\n17 Bone not Vehicle\n18 Dead only Default World");
        solid("ground", {0, -0.5f, 0}).setSize({400, 1, 400});
        chassis.setSize({1.8f, 0.6f, 3.6f});
        car.setMass(800);
        car.setCenterOfMass({0, -0.4f, 0});
        for (Vector3 place : {Vector3(-0.8f, -0.2f, 1.3f), Vector3(0.8f, -0.2f, 1.3f), Vector3(-0.8f, -0.2f, -1.3f),
                              Vector3(0.8f, -0.2f, -1.3f)}) {
            Object& object = chassis.object().addChild("wheel");
            object.transform().setLocalPosition(place);
            wheels.push_back(&object.add<Wheel>());
        }
    }
    void drive(float motor, float brake, float steer, int steps) {
        for (size_t i = 0; i < 4; ++i) {
            wheels[i]->motorTorque = motor;
            wheels[i]->brakeTorque = brake;
            wheels[i]->steerAngle = i < 2 ? steer : 0;
        }
        step(steps);
    }

    static constexpr int worldLayer = 8, playerLayer = 10, vehicleLayer = 15, boneLayer = 17, deadLayer = 18;
    BoxCollider& chassis;
    RigidBody& car;
    std::vector<Wheel*> wheels;
};

}

TEST_F(CarTest, StandsOnItsWheelsDrivesSteersAndBrakes) {
    drive(0, 0, 0, 100);
    for (Wheel* wheel : wheels) {
        EXPECT_TRUE(wheel->isGrounded());
        EXPECT_NEAR(wheel->contactPoint().y, 0, 1e-3f);
    }
    EXPECT_NEAR(chassis.transform().position().y, 0.35f + 0.3f + 0.2f - 9.81f / 4 / 40, 0.03f);

    drive(200, 0, 0, 150);
    float speed = car.velocity().z;
    EXPECT_NEAR(speed, 4 * 200 / 0.35f / 800 * 3, 1.5f);
    EXPECT_NEAR(wheels[0]->rpm(), speed / 0.35f * 60 / 6.2832f, 10);
    EXPECT_NEAR(chassis.transform().position().x, 0, 0.1f);
    drive(0, 0, 15, 60);
    EXPECT_GT(chassis.transform().position().x, 0.5f) << "to the right";
    drive(0, 1500, 0, 150);
    EXPECT_LT(glm::length(car.velocity()), 0.1f);
}

TEST_F(CarTest, NothingSmallStopsOrLiftsIt) {
    for (Wheel* wheel : wheels) wheel->radius = 0.5f;
    drive(0, 0, 0, 100);
    const float height = chassis.transform().position().y;
    struct Case {
        const char* what;
        std::function<Object&()> make;
        float lift;
    };
    const Case cases[] = {
        {"half a cube",
         [&]() -> Object& {
             BoxCollider& slab = solid("slab", {0, 0.25f, 8}, worldLayer);
             slab.setSize({6, 0.5f, 3});
             return slab.object();
         },
         0.8f},
        {"a corpse",
         [&]() -> Object& {
             BoxCollider& corpse = solid("corpse", {0, 0.2f, 8}, deadLayer);
             corpse.setSize({6, 0.4f, 1});
             return corpse.object();
         },
         0.03f},
        {"somebody who stands there",
         [&]() -> Object& {
             Object& player = solid<CharacterController>("player", {0.1f, 0, 8}, playerLayer).object();
             Object& bone = player.addChild("bone");
             bone.setLayer(boneLayer);
             bone.add<BoxCollider>().setSize({0.5f, 1.8f, 0.3f});
             return player;
         },
         0.03f},
    };
    for (const Case& test : cases) {
        for (float start : {0.f, 0.04f, 0.08f, 0.12f}) {    // a wheel meets the edge in one step or passes it between two
            chassis.transform().setPose({0, height, start}, noRotation);
            car.setAngularVelocity({0, 0, 0});
            car.setVelocity({0, 0, 8});
            Object& hurdle = test.make();
            auto* player = hurdle.get<CharacterController>().get();
            float highest = 0;
            for (int i = 0; i < 75; ++i) {
                if (player && i % 4 == 0) player->move({0, -0.1f, 0});
                step();
                highest = std::max(highest, chassis.transform().position().y - height);
            }
            EXPECT_GT(car.velocity().z, 7) << test.what;
            EXPECT_LT(highest, test.lift) << test.what;
            EXPECT_NEAR(chassis.transform().position().x, 0, 0.3f) << test.what;
            destroy(hurdle);
        }
    }
}

TEST_F(CarTest, DrivesStraightWithSomebodyInIt) {
    Object& driver = object("driver", {-0.4f, 1, 0}, playerLayer);
    driver.add<CharacterController>();
    Object& bone = driver.addChild("bone");
    bone.setLayer(boneLayer);
    bone.add<BoxCollider>().setSize({0.5f, 1.8f, 0.3f});
    for (int i = 0; i < 150; ++i) {
        drive(200, 0, 0, 1);
        driver.transform().setPosition(chassis.transform().pointToWorld({-0.4f, -0.2f, 0}));
    }
    EXPECT_GT(car.velocity().z, 5);
    EXPECT_NEAR(chassis.transform().position().x, 0, 0.2f);
    EXPECT_NEAR(chassis.transform().position().y, 0.8f, 0.1f);
}

TEST_F(BodiesTest, ACopyFliesEvenlyToWhereItIsToldToBe) {
    constexpr int record = 12, flight = 48;    // steps
    const Vector3 velocity{8, 0, 0};
    RigidBody& copy = solid<SphereCollider>("copy", {0, 0, 0.5f}).object().add<RigidBody>();
    copy.setUsesGravity(false);
    Vector3 last = copy.transform().position();
    for (int i = 0; i < flight; ++i) {
        if (i % record == 0) lead(copy, velocity * fixedStep * static_cast<float>(i), noRotation, velocity, zero);
        step();
        const float speed = glm::distance(copy.transform().position(), std::exchange(last, copy.transform().position()));
        EXPECT_NEAR(speed / fixedStep, 8, 0.5f) << i;
    }
    EXPECT_LT(glm::distance(last, velocity * fixedStep * static_cast<float>(flight)), 0.05f);
}

#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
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
    // What was written since the last call, sorted, since contacts come in any order.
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
    guest.transform().setPosition({1.1f, 0, 0});
    step();
    EXPECT_EQ(takeJournal(), "guest.leave:zone zone.leave:guest ");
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

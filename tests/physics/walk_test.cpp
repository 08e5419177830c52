#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/RigidBody.h"
#include "tests/physics/BlockGround.h"
#include "tests/physics/PhysicsTest.h"

#include <random>

using namespace tess;

namespace {

class TouchWitness : public Component {
    COMPONENT(TouchWitness, Component)

public:
    std::string heard;

protected:
    void touched(Collider& other) override { heard += other.object().name() + " "; }
};
void TouchWitness::describe(Describe<TouchWitness>&) {}

class WalkTest : public PhysicsTest {
protected:
    void build(const BlockGround& blocks) { solid<MeshCollider>("world", {0, 0, 0}, 8).setMesh(blocks.mesh()); }

    CharacterController& character(Vector3 feet) {
        fall_ = 0;
        return solid<CharacterController>("character", feet, 9);
    }

    // As the game moves an avatar: it keeps its speed and falls by itself.
    void moveFrame(CharacterController& character, Vector3 speed, float frame = 1 / 60.f) {
        clock::beginFrame(frame);
        MoveFlags flags = character.move((speed + up * fall_) * frame);
        if (flags.below) fall_ = 0;
        fall_ -= 15 * frame;
    }
    void walk(CharacterController& character, Vector3 speed, float seconds, float frame = 1 / 60.f) {
        for (float time = 0; time < seconds - frame / 2; time += frame) moveFrame(character, speed, frame);
    }

    // How far it gets within 0.3 s in the best of eight directions.
    float freedom(CharacterController& character) {
        Vector3 start = character.transform().position();
        float fall = fall_, farthest = 0;
        for (int direction = 0; direction < 8; ++direction) {
            walk(character, rotationAbout(up, direction * 45.f) * forward * 5.f, 0.3f);
            Vector3 way = character.transform().position() - start;
            farthest = std::max(farthest, glm::length(Vector2(way.x, way.z)));
            character.transform().setPosition(start);
            fall_ = fall;
        }
        return farthest;
    }

    float fall_ = 0;
};

// Steps, slopes, pits, gaps and roofs at random, with a wall around them.
BlockGround landscape(int size, const std::function<int(int)>& any) {
    constexpr std::array forms{BlockGround::slab,       BlockGround::slopeEast,  BlockGround::slopeWest,
                               BlockGround::slopeNorth, BlockGround::slopeSouth, BlockGround::cornerOut,
                               BlockGround::cornerIn};
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {size - 1, 14, size - 1}, BlockGround::cube);
    for (int x = 1; x < size - 1; ++x) {
        for (int z = 1; z < size - 1; ++z) {
            int height = std::max(any(6) - 2, 0);
            for (int y = height + 1; y <= 14; ++y) blocks.clear(x, y, z);
            if (any(3)) blocks.set(x, height + 1, z, forms[any(forms.size())]);
            if (any(8) == 0) blocks.set(x, 5 + any(3), z, BlockGround::cube);
        }
    }
    return blocks;
}

}

TEST_F(WalkTest, ItCrossesSeamsStepsAndSlopesAtFullSpeed) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {40, 0, 4}, BlockGround::cube);
    blocks.fill({10, 1, 0}, {15, 1, 4}, BlockGround::slab);
    blocks.fill({11, 1, 0}, {14, 1, 4}, BlockGround::cube);
    blocks.fill({20, 1, 0}, {20, 1, 4}, BlockGround::slopeEast);
    blocks.fill({21, 1, 0}, {24, 1, 4}, BlockGround::cube);
    blocks.fill({23, 2, 0}, {23, 2, 4}, BlockGround::slab);
    build(blocks);
    for (float frame : {1 / 30.f, 1 / 60.f, 1 / 500.f}) {
        CharacterController& walker = character({2, 1.5f, 2.3f});
        walk(walker, {0, 0, 0}, 1, frame);
        EXPECT_NEAR(walker.transform().position().y, 1, 2e-3f);
        float x = walker.transform().position().x;
        for (int second = 1; second <= 6; ++second) {
            walk(walker, {5, 0, 0}, 1, frame);
            EXPECT_NEAR(walker.transform().position().x, x + 5, 0.05f) << "second " << second << ", frames of " << frame;
            EXPECT_NEAR(walker.transform().position().z, 2.3f, 1e-3f);
            x = walker.transform().position().x;
        }
        destroy(walker.object());
        this->frame();
    }
}

TEST_F(WalkTest, FlagsTellWhatAMoveRanInto) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {9, 0, 9}, BlockGround::cube);
    blocks.fill({6, 1, 0}, {6, 1, 9}, BlockGround::cube);
    build(blocks);
    struct Case {
        Vector3 feet, way;
        bool sides, below;
        Vector3 end;
    };
    const Case cases[] = {
        {{3, 1, 3}, {0, -0.1f, 0}, false, true, {3, 1, 3}},    {{3, 2, 3}, {0, -0.1f, 0}, false, false, {3, 1.9f, 3}},
        {{3, 1, 3}, {5, -0.1f, 0}, true, true, {5.63f, 1, 3}},    // against a cube
        {{3, 1, 3}, {5, -0.1f, 1}, true, true, {5.63f, 1, 4}},    // and along it
        {{3, 3, 3}, {5, 0, 0}, false, false, {8, 3, 3}},          // over it
        {{3, 40, 3}, {0, -200, 0}, false, true, {3, 1, 3}},       // as fast as can be
    };
    for (const Case& test : cases) {
        CharacterController& walker = character(test.feet);
        clock::beginFrame(0.1);
        MoveFlags flags = walker.move(test.way);
        Vector3 end = walker.transform().position();
        EXPECT_EQ(flags.sides, test.sides) << &test - cases;
        EXPECT_EQ(flags.below, test.below) << &test - cases;
        EXPECT_LT(glm::distance(end, test.end), 2e-3f) << &test - cases << ": " << end.x << " " << end.y << " " << end.z;
        EXPECT_LT(glm::distance(walker.velocity(), (end - test.feet) / 0.1f), 1e-3f) << &test - cases;
        destroy(walker.object());
        frame();
    }
}

TEST_F(WalkTest, AControllerThatWasPutSomewhereMovesFromThere) {
    solid("wall", {5, 1, 0}).setSize({1, 2, 10});
    CharacterController& walker = character({0, 0, 0});
    walker.move({1, 0, 0});
    walker.transform().setPosition({9, 0, 0});    // beyond the wall
    walker.move({0, 0, 1});
    EXPECT_EQ(walker.transform().position(), Vector3(9, 0, 1));
    EXPECT_EQ(physics::overlapSphere({9, 1, 1}, 0).size(), 1u) << "it is a target of queries";
    walker.setDetectsCollisions(false);
    EXPECT_TRUE(physics::overlapSphere({9, 1, 1}, 0).empty());
    walker.move({-9, 0, 0});
    EXPECT_NEAR(walker.transform().position().x, 5.87f, 1e-3f) << "and still does not pass walls";
}

TEST_F(WalkTest, BothHearOfATouchOncePerMove) {
    build([] {
        BlockGround floor;
        floor.fill({0, 0, 0}, {9, 0, 9}, BlockGround::cube);
        return floor;
    }());
    CharacterController& walker = character({2, 1, 2});
    walker.object().add<TouchWitness>();
    BoxCollider& medkit = solid("medkit", {4, 1.4f, 2}, 13);
    medkit.object().add<TouchWitness>();
    walker.move({3, -0.1f, 0.1f});
    EXPECT_EQ(walker.get<TouchWitness>()->heard, "medkit world ");
    EXPECT_EQ(medkit.get<TouchWitness>()->heard, "character ");
}

TEST_F(WalkTest, ItPushesACrateAndIsStoppedByACar) {
    solid("ground", {0, -0.5f, 0}).setSize({100, 1, 100});
    for (float mass : {30.f, 1000.f}) {
        BoxCollider& box = solid("box", {2, 0.51f, 0});
        RigidBody& body = box.object().add<RigidBody>();
        body.setMass(mass);
        CharacterController& walker = character({0, 0, 0});
        for (int i = 0; i < 100; ++i) {
            step();
            moveFrame(walker, {5, 0, 0}, fixedStep);
        }
        float pushed = box.transform().position().x - 2;
        EXPECT_EQ(pushed > 3, mass < 100) << pushed;
        EXPECT_NEAR(box.transform().position().x - walker.transform().position().x, 0.87f, 0.1f)
            << "it does not get into the box";
        destroy(box.object());
        destroy(walker.object());
        frame();
    }
}

TEST_F(WalkTest, ACarThatWasDrivenOverSomebodyLetsHimOut) {
    solid<BoxCollider>("ground", {0, -0.5f, 0}, 8).setSize({60, 1, 60});
    BoxCollider& car = solid("car", {0, 0.9f, 0}, 15);
    car.setSize({2, 1, 4});
    RigidBody& body = car.object().add<RigidBody>();
    body.setKinematic(true);
    for (bool letsOut : {false, true}) {
        body.letsOut = letsOut;
        CharacterController& held = character({0.9f, 0.1f, 1});
        walk(held, {0, 0, 5}, 1);
        EXPECT_EQ(held.transform().position().z > 2, letsOut);
        walk(held, {0, 0, -5}, 2);
        if (letsOut) EXPECT_GT(held.transform().position().z, 2) << "outside, the car stops him as ever";
        destroy(held.object());
        step();
    }
}

TEST_F(WalkTest, ACrouchingCharacterStaysLowUnderALowCeiling) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {9, 0, 2}, BlockGround::cube);
    blocks.fill({4, 2, 0}, {6, 2, 2}, BlockGround::cube);    // a tunnel, one cube high
    build(blocks);
    CharacterController& walker = character({2, 1, 1.5f});
    auto grow = [&](float height) {
        walker.setHeight(height);
        walker.setCenter({0, height / 2 + walker.skinWidth, 0});
    };
    walk(walker, {3, 0, 0}, 1);
    EXPECT_NEAR(walker.transform().position().x, 3.63f, 1e-2f);
    grow(0.9f);
    walk(walker, {3, 0, 0}, 0.5f);
    grow(1.8f);
    walk(walker, {3, 0, 0}, 0.2f);
    EXPECT_NEAR(walker.transform().position().x, 5.73f, 2e-2f);
    EXPECT_NEAR(walker.transform().position().y, 1, 2e-3f);
    walk(walker, {3, 0, 0}, 1);
    EXPECT_NEAR(walker.transform().position().x, 8.73f, 2e-2f);
}

TEST_F(WalkTest, NobodyFallsThroughOrGetsStuckInALandscapeOfBlocks) {
    constexpr int size = 32;
    for (unsigned seed : {1, 2, 3}) {
        std::mt19937 random(seed);
        auto any = [&](int count) { return int(random() % count); };
        BlockGround blocks = landscape(size, any);
        build(blocks);
        for (float frame : {1 / 12.f, 1 / 60.f, 1 / 240.f}) {
            CharacterController& walker = character({size / 2 + 0.5f, 12, size / 2 + 0.5f});
            fall_ = -60;
            float yaw = 0, speed = 5;
            for (int i = 0; i < 40 / frame; ++i) {
                if (any(int(0.7f / frame)) == 0) {
                    yaw = float(any(360));
                    speed = any(2) ? 5 : 10;
                }
                if (walker.isGrounded() && any(int(0.5f / frame)) == 0) fall_ = 6.5f;    // jumps
                moveFrame(walker, rotationAbout(up, yaw) * forward * speed, frame);

                Vector3 feet = walker.transform().position();
                std::string place = "at " + std::to_string(feet.x) + " " + std::to_string(feet.y) + " " +
                                    std::to_string(feet.z) + ", seed " + std::to_string(seed) + ", frame " +
                                    std::to_string(i) + " of " + std::to_string(frame);
                ASSERT_GT(feet.y, 0.99f) << "fell through " << place;
                for (float height : {0.38f, 0.9f, 1.4f})
                    ASSERT_FALSE(blocks.contains(feet + up * height)) << "in a block " << place;
                if (i % int(0.5f / frame) == 0) ASSERT_GT(freedom(walker), 0.1f) << "stuck " << place;
            }
            destroy(walker.object());
            this->frame();
        }
        destroy(world.find("world"));
        this->frame();
    }
}

TEST_F(WalkTest, CharactersPartSidewaysAndNeverStandOnEachOther) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {19, 0, 19}, BlockGround::cube);
    build(blocks);
    auto run = [&](CharacterController& one, CharacterController& other, Vector3 speed, float seconds) {
        float falls[] = {0, 0}, highest = 0;
        for (int frame = 0; frame < static_cast<int>(seconds * 60); ++frame) {
            clock::beginFrame(1 / 60.f);
            for (int i : {0, 1}) {
                CharacterController& character = i ? other : one;
                const MoveFlags flags = character.move(((i ? Vector3(0) : speed) + up * falls[i]) / 60.f);
                falls[i] = (flags.below ? 0 : falls[i]) - 0.25f;
                if (frame > 60) highest = std::max(highest, character.transform().position().y);
            }
        }
        return highest;
    };
    struct Case {
        Vector3 first, speed;
    };
    for (const Case& test : {Case{{10, 1, 10}, {0, 0, 0}},    // on one spot
                             {{10.2f, 1, 10}, {0, 0, 0}},     // nearly so
                             {{10.1f, 4, 10}, {0, 0, 0}},     // from above
                             {{7, 1, 10}, {5, 0, 0}}}) {      // against it
        CharacterController &one = character(test.first), &other = character({10, 1, 10});
        EXPECT_LT(run(one, other, test.speed, 2), 1.01f) << &test;
        Vector3 way = one.transform().position() - other.transform().position();
        EXPECT_GT(glm::length(way), 0.7f);
        if (test.speed.x > 0) EXPECT_LT(one.transform().position().x, 9.4f) << "nobody walks through another one";
        destroy(one.object());
        destroy(other.object());
        frame();
    }
}

TEST_F(WalkTest, NothingPushesACharacterThroughAWall) {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {9, 5, 9}, BlockGround::cube);
    for (int y = 1; y < 6; ++y) {
        for (int x = 1; x < 9; ++x) {
            for (int z = 1; z < 9; ++z) blocks.clear(x, y, z);
        }
    }
    build(blocks);
    std::minstd_rand random(1);
    for (bool yields : {true, false}) {
        CharacterController& one = character({2, 1, 2});
        std::vector<Object*> dogs;
        for (int i = 0; i < 5; ++i) {
            CapsuleCollider& dog = solid<CapsuleCollider>("dog", {4, 1.5f, 4});
            dog.setRadius(0.4f);
            dog.setHeight(1);
            dog.yields = yields;
            dogs.push_back(&dog.object());
        }
        for (int frame = 0; frame < 600; ++frame) {
            for (Object* dog : dogs) {    // each runs against it, from anywhere
                const Vector3 side(float(random() % 100) / 120, 0.5f, float(random() % 100) / 120);
                dog->transform().setPosition(one.transform().position() + side);
            }
            moveFrame(one, {-1, 0, -1});
        }
        const Vector3 place = one.transform().position();
        EXPECT_GT(std::min(place.x, place.z), 1.3f) << yields;
        EXPECT_NEAR(place.y, 1, 0.1f) << yields;
        for (Object* dog : dogs) destroy(*dog);
        destroy(one.object());
        frame();
    }
}

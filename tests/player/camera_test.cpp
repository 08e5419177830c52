#include "engine/base/Random.h"
#include "engine/physics/MeshCollider.h"
#include "game/core/GameLayer.h"
#include "game/player/SmoothFollow.h"
#include "tests/physics/BlockGround.h"
#include "tests/physics/PhysicsTest.h"

using namespace tess;

namespace {

using ThirdPerson = PhysicsTest;

constexpr float eyes = 1.66f, bodyRadius = 0.37f;
constexpr Vector3 shoulder{0.7f, 0.2f, -2.5f};

// A yard with pillars, a low passage and steps.
BlockGround yard() {
    BlockGround blocks;
    blocks.fill({0, 0, 0}, {20, 0, 20}, BlockGround::cube);
    for (int side : {0, 20}) {
        blocks.fill({side, 1, 0}, {side, 6, 20}, BlockGround::cube);
        blocks.fill({0, 1, side}, {20, 6, side}, BlockGround::cube);
    }
    for (int x = 4; x < 20; x += 4)
        for (int z = 4; z < 12; z += 3) blocks.fill({x, 1, z}, {x, 4, z}, BlockGround::cube);
    blocks.fill({1, 3, 14}, {19, 3, 17}, BlockGround::cube);
    blocks.fill({6, 1, 18}, {9, 1, 19}, BlockGround::cube);
    return blocks;
}

bool hasRoom(const BlockGround& blocks, Vector3 feet) {
    for (float height : {0.1f, 1.f, 1.9f}) {
        for (int angle = 0; angle < 360; angle += 30) {
            if (blocks.contains(feet + up * height +
                                rotationFromAngles({0, static_cast<float>(angle), 0}) * forward * bodyRadius))
                return false;
        }
    }
    return true;
}

}

TEST_F(ThirdPerson, NeverLooksIntoWalls) {
    const BlockGround blocks = yard();
    object("Yard", {}, GameLayer::World).add<MeshCollider>().setMesh(blocks.mesh());
    Object& mount = object("Mount", {});
    Object& camera = mount.addChild("Camera");
    camera.add<SmoothFollow>().SetPosition(shoulder);
    Random random(5);
    int seen = 0;
    for (int tries = 0; tries < 3000; ++tries) {
        Vector3 feet(random.between(1, 20), 1, random.between(1, 20));
        if (!hasRoom(blocks, feet)) continue;
        mount.transform().setPosition(feet + up * eyes);
        mount.transform().setLocalAngles({random.between(-80, 80), random.between(0, 360), 0});
        for (int i = 0; i < 4; ++i) frame(0.3);
        ++seen;
        const Transform& eye = camera.transform();
        const Vector3 place = eye.localPosition();
        ASSERT_TRUE(place.z > 0 || glm::length(place) >= 0.5f) << "in the head, " << feet.x << ' ' << feet.z;
        for (Vector2 corner : {Vector2(-1, -1), {-1, 1}, {1, -1}, {1, 1}}) {
            Vector3 point = eye.pointToWorld({corner.x * 0.103f, corner.y * 0.058f, 0.1f});
            ASSERT_FALSE(blocks.contains(point))
                << "at " << feet.x << ' ' << feet.z << ", angles " << mount.transform().localAngles().x << ' '
                << mount.transform().localAngles().y << ": " << point.x << ' ' << point.y << ' ' << point.z;
        }
    }
    EXPECT_GT(seen, 500);
}

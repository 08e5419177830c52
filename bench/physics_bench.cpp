#include "bench/Bench.h"
#include "engine/graphics/Mesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/scene/World.h"

#include <btBulletDynamicsCommon.h>

#include <cmath>
#include <random>

using namespace tess;
using namespace tess::bench;

namespace {

// Hills of 2 * side * side triangles, half a metre wide.
Asset<Mesh> terrain(int side) {
    std::vector<Vector3> points;
    std::vector<uint32_t> corners;
    for (int x = 0; x <= side; ++x)
        for (int z = 0; z <= side; ++z)
            points.emplace_back(x * 0.5f, 2 * std::sin(x * 0.1f) * std::cos(z * 0.13f), z * 0.5f);
    for (int x = 0; x < side; ++x) {
        for (int z = 0; z < side; ++z) {
            uint32_t a = x * (side + 1) + z, b = a + side + 1;
            corners.insert(corners.end(), {a, a + 1, b + 1, a, b + 1, b});
        }
    }
    auto mesh = make<Mesh>();
    mesh->setPositions(std::move(points));
    mesh->setTriangles(std::move(corners));
    return mesh;
}

Object& place(World& world, Vector3 position, int layer) {
    auto object = std::make_unique<Object>("object");
    object->transform().setPosition(position);
    object->setLayer(layer);
    return world.place(std::move(object));
}

const Bench controllers("20 controllers on a mesh of 100,000 triangles", [] {
    World world;
    place(world, {0, 0, 0}, 8).add<MeshCollider>().setMesh(terrain(224));
    std::vector<CharacterController*> walkers;
    for (int i = 0; i < 20; ++i)
        walkers.push_back(&place(world, {20 + i * 4, 3, 30 + i % 7 * 8}, 10).add<CharacterController>());
    constexpr int steps = 200;
    int turn = 0;
    double time = medianMilliseconds([&] {
        for (int step = 0; step < steps; ++step) {
            clock::beginFrame(fixedStep);
            Vector3 way = rotationAbout(up, float(turn++)) * forward * 0.1f - up * 0.05f;
            for (CharacterController* walker : walkers) walker->move(way);
            physics::step();
        }
    });
    return Row{time / steps, "ms a step", 1};
});

// Each monster has a capsule on every bone for hits, and all bones move in every frame.
const Bench monsters("physics of 100 monsters", [] {
    World world;
    place(world, {0, 0, 0}, 8).add<MeshCollider>().setMesh(terrain(224));
    std::vector<Object*> all;
    for (int i = 0; i < 100; ++i) {
        Object& monster = place(world, {10 + i % 10 * 9, 0, 10 + i / 10 * 9}, 12);
        monster.add<CapsuleCollider>();
        for (int bone = 0; bone < 12; ++bone) {
            Object& part = monster.addChild("bone");
            part.setLayer(17);
            part.transform().setLocalPosition({0.1f * (bone % 3), 0.15f * bone, 0});
            part.add<CapsuleCollider>().setRadius(0.1f);
            part.add<RigidBody>().setKinematic(true);
        }
        all.push_back(&monster);
    }
    for (int i = 0; i < 50; ++i) place(world, {i * 2, 1, i * 2}, zoneLayer).add<BoxCollider>().setTrigger(true);
    constexpr int steps = 50;
    int turn = 0;
    double time = medianMilliseconds([&] {
        for (int step = 0; step < steps; ++step) {
            ++turn;
            for (Object* monster : all) {
                monster->transform().setPosition(monster->transform().position() +
                                                 rotationAbout(up, float(turn)) * forward * 0.1f);
                for (Object* bone : monster->children()) bone->transform().setLocalAngles({float(turn % 40), 0, 0});
            }
            physics::step();
        }
    });
    return Row{time / steps, "ms a step", 1};
});

const Bench rays("1,000 rays", [] {
    World world;
    Asset<Mesh> mesh = terrain(224);
    place(world, {0, 0, 0}, 8).add<MeshCollider>().setMesh(mesh);
    std::mt19937 random(1);
    auto any = [&](float low, float high) { return std::uniform_real_distribution<float>(low, high)(random); };

    btTriangleIndexVertexArray triangles(int(mesh->triangles().size() / 3),
                                         const_cast<int*>(reinterpret_cast<const int*>(mesh->triangles().data())), 12,
                                         int(mesh->positions().size()), const_cast<float*>(&mesh->positions()[0].x), 12);
    btBvhTriangleMeshShape ground(&triangles, true);
    btSphereShape ball(0.5f);
    btDefaultCollisionConfiguration configuration;
    btCollisionDispatcher dispatcher(&configuration);
    btDbvtBroadphase broadphase;
    btCollisionWorld bare(&dispatcher, &broadphase, &configuration);
    std::vector<std::unique_ptr<btCollisionObject>> objects;
    auto add = [&](btCollisionShape& shape, Vector3 position) {
        objects.push_back(std::make_unique<btCollisionObject>());
        objects.back()->setCollisionShape(&shape);
        objects.back()->getWorldTransform().setOrigin({position.x, position.y, position.z});
        bare.addCollisionObject(objects.back().get());
    };
    add(ground, {0, 0, 0});
    for (int i = 0; i < 200; ++i) {
        Vector3 position(any(0, 112), any(0, 4), any(0, 112));
        add(ball, position);
        place(world, position, 10).add<SphereCollider>();
    }

    struct Ray {
        Vector3 from, direction;
    };
    std::vector<Ray> rays;
    for (int i = 0; i < 1000; ++i)
        rays.push_back({{any(10, 100), 4, any(10, 100)}, normalized({any(-1, 1), any(-0.5f, 0.1f), any(-1, 1)})});
    constexpr float length = 100;
    int hits = 0, bareHits = 0;
    double ours = medianMilliseconds([&] {
        hits = 0;
        for (const Ray& ray : rays) hits += physics::raycast(ray.from, ray.direction, length).has_value();
    });
    double theirs = medianMilliseconds([&] {
        bareHits = 0;
        for (const Ray& ray : rays) {
            Vector3 to = ray.from + ray.direction * length;
            btVector3 start(ray.from.x, ray.from.y, ray.from.z), end(to.x, to.y, to.z);
            btCollisionWorld::ClosestRayResultCallback closest(start, end);
            bare.rayTest(start, end, closest);
            bareHits += closest.hasHit();
        }
    });
    if (hits != bareHits) std::fprintf(stderr, "%d hits, %d of the baseline\n", hits, bareHits);
    return Row{ours, "ms", theirs, 1.2};
});

}

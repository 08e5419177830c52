#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "tests/scene/SceneTest.h"

namespace tess {

inline Asset<Mesh> meshOf(std::vector<Vector3> points, std::vector<uint32_t> corners) {
    auto mesh = make<Mesh>();
    mesh->setPositions(std::move(points));
    mesh->setTriangles(std::move(corners));
    return mesh;
}

class PhysicsTest : public SceneTest {
protected:
    Object& object(std::string name, Vector3 position, int layer = 0) {
        Object& made = SceneTest::object(std::move(name));
        made.transform().setPosition(position);
        made.setLayer(layer);
        return made;
    }
    template<class T = BoxCollider>
    T& solid(std::string name, Vector3 position, int layer = 0) {
        return object(std::move(name), position, layer).add<T>();
    }

    void step(int count = 1) {
        for (; count > 0; --count) {
            clock::beginFrame(fixedStep);
            world.runFirstFrames();
            world.runFixedUpdates();
            physics::step();
            world.removeDestroyed();
        }
    }
};

}

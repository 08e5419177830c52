#include "bench/Bench.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationMesh.h"
#include "engine/navigation/bake.h"
#include "engine/scene/World.h"

#include <random>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr int side = 128;

// A plain with houses of one cube here and there.
GroundPlan town() {
    GroundPlan plan;
    std::mt19937 random(1);
    auto quad = [&](Vector3 a, Vector3 b, Vector3 c, Vector3 d) {
        plan.triangles.insert(plan.triangles.end(), {a, b, c, a, c, d});
    };
    for (int x = 0; x < side; ++x) {
        for (int z = 0; z < side; ++z) {
            Vector3 low(x, 0, z), high = low + one;
            float top = random() % 8 == 0 ? 1.f : 0.f;
            quad({low.x, top, low.z}, {low.x, top, high.z}, {high.x, top, high.z}, {high.x, top, low.z});
            if (top == 0) continue;
            quad({low.x, 0, low.z}, {low.x, 0, high.z}, {low.x, 1, high.z}, {low.x, 1, low.z});
            quad({high.x, 0, low.z}, {high.x, 1, low.z}, {high.x, 1, high.z}, {high.x, 0, high.z});
            quad({low.x, 0, low.z}, {low.x, 1, low.z}, {high.x, 1, low.z}, {high.x, 0, low.z});
            quad({low.x, 0, high.z}, {high.x, 0, high.z}, {high.x, 1, high.z}, {low.x, 1, high.z});
        }
    }
    return plan;
}

const Bench agents("100 agents in a town of 128 by 128 m", [] {
    World world;
    world.place(std::make_unique<Object>("ground")).add<NavigationMesh>().setMap(bake(town()));
    std::mt19937 random(2);
    auto any = [&] { return Vector3(float(random() % side), 0, float(random() % side)); };
    std::vector<NavigationAgent*> all;
    for (int i = 0; i < 100; ++i) {
        auto object = std::make_unique<Object>("agent");
        object->transform().setPosition(*navigation::sample(any(), 5));
        all.push_back(&world.place(std::move(object)).add<NavigationAgent>());
    }
    constexpr int frames = 300;
    double time = medianMilliseconds([&] {
        for (int frame = 0; frame < frames; ++frame) {
            clock::beginFrame(1 / 60.0);
            if (frame % 60 == 0) {
                for (NavigationAgent* agent : all) agent->setDestination(any());
            }
            world.runUpdates();
        }
    });
    return Row{time / frames, "ms a frame", 1};
});

const Bench baking("bake the ways of a town of 128 by 128 m", [] {
    GroundPlan plan = town();
    return Row{medianMilliseconds([&] { bake(plan); }), "ms", 3000};
});

}

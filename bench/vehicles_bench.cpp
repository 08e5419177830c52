#include "bench/Bench.h"
#include "bench/Game.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Log.h"
#include "engine/net/Realtime.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/Wheel.h"
#include "engine/scene/World.h"

#include <algorithm>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr double frameSeconds = 1 / 60.0;

// The physics, the updates and nothing else: what four cars cost that drive to and fro in Yard.
const Bench cars("four cars in motion in Yard", [] {
    setLogEcho(LogEcho::problems);
    App app(offscreenGame());
    const Asset<Bundle> map = Bundle::open(offscreenGame().content + "/yard.bundle");
    world().load("Yard");
    app.setDrawing(false);
    app.frame(0);

    std::vector<std::pair<Ref<RigidBody>, float>> driven;    // with the metres that each has gone
    auto middle = [&] {
        std::vector<double> times;
        for (int i = 0; i < 600; ++i) {
            // The cars push half a turn less at first, so each stays around its place.
            for (const Ref<Wheel>& wheel : world().all<Wheel>()) {
                wheel->motorTorque = (i + 50) / 100 % 2 ? 500 : -500;
                wheel->brakeTorque = 0;
            }
            const auto start = std::chrono::steady_clock::now();
            app.frame(frameSeconds);
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
            for (auto& [car, way] : driven) way += glm::length(car->velocity()) * static_cast<float>(frameSeconds);
        }
        std::ranges::sort(times);
        return times[times.size() / 2];
    };
    const double without = middle();
    for (float x : {27.f, 39.f, 56.f, 66.f}) {
        Object& car = copy(findAsset<Template>("network/Vehicle_Car"), {x, 7.6f, 32});
        driven.emplace_back(car.getBelow<RigidBody>(), 0);
    }
    const double with = middle();
    for (const auto& [car, way] : driven) {
        if (way < 10) logError("a car has gone only " + std::to_string(way) + " m");
    }
    return Row{with - without, "ms", 1};
});

}

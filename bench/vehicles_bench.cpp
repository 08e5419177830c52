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

// The physics, the updates and nothing else: what four cars cost that drive about in Yard.
const Bench cars("four cars in motion in Yard", [] {
    setLogEcho(LogEcho::problems);
    App app(offscreenGame());
    const Asset<Bundle> map = Bundle::open(offscreenGame().content + "/yard.bundle");
    world().load("Yard");
    app.setDrawing(false);
    app.frame(0);
    auto middle = [&] {
        std::vector<double> times;
        for (int i = 0; i < 600; ++i) {
            for (const Ref<Wheel>& wheel : world().all<Wheel>()) {
                wheel->motorTorque = i / 100 % 2 ? 500 : -500;
                wheel->brakeTorque = 0;
            }
            const auto start = std::chrono::steady_clock::now();
            app.frame(1 / 60.0);
            times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
        }
        std::ranges::sort(times);
        return times[times.size() / 2];
    };
    destroy(world().first<Wheel>()->object().root());
    const double without = middle();
    for (float x : {27.f, 39.f, 56.f, 66.f}) copy(findAsset<Template>("network/Vehicle_Car"), {x, 7.6f, 32});
    const double with = middle();
    for (const Ref<RigidBody>& car : world().all<RigidBody>()) {
        if (car->mass() > 500 && glm::length(car->velocity()) < 0.5f)
            logError("a car stands at " + std::to_string(car->transform().position().x));
    }
    return Row{with - without, "ms", 1};
});

}

#include "bench/Bench.h"
#include "bench/Fight.h"
#include "engine/base/Log.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/scene/World.h"
#include "game/battle/HideController.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr float frameSeconds = 1 / 60.f;

// The player runs through the house and turns away from walls, while eleven bots hunt and flee around him.
const Bench round("twelve avatars in a round in Hospital, with drawing", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Fight fight({}, "Hospital", GameType::hide);
    for (int i = 1; i < Fight::players; ++i) Tess::BCS->object().send("SpawnBot", 1);
    const Ref<HideController> rules = world().first<HideController>();
    while (!rules->isRunning()) fight.app.frame(frameSeconds);

    input::feed::key(Key::W, true);
    std::vector<double> times;
    Vector3 place{0};
    for (float now = 0; now < 20 && rules->isRunning(); now += frameSeconds) {
        const Vector3 here = Tess::BCS->ps->transform().position();
        const bool isStuck = glm::distance(here, std::exchange(place, here)) < 0.04f;
        input::feed::mouseMoved({640, 360}, {isStuck ? 12 : 1.2f, 0});
        const auto start = std::chrono::steady_clock::now();
        fight.app.frame(frameSeconds);
        glFinish();
        times.push_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    const Bytes picture = captureScreen();
    std::ofstream("build/bench-infection.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    std::nth_element(times.begin(), times.begin() + static_cast<long>(times.size() / 2), times.end());
    return Row{times[times.size() / 2], "ms", 10};
});

}

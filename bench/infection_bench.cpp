#include "bench/Bench.h"
#include "bench/Fight.h"
#include "engine/base/Log.h"
#include "engine/graphics/drawing.h"
#include "engine/scene/World.h"
#include "game/battle/HideController.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <fstream>

using namespace tess;
using namespace tess::bench;

namespace {

constexpr float frameSeconds = 1 / 60.f;

// Around the garden, on the ground floor.
constexpr Vector3 way[] = {{29, 3.6f, 54}, {29, 3.6f, 32}, {40, 3.6f, 33}, {51, 3.6f, 32}, {51, 3.6f, 54}, {40, 3.6f, 55}};

// A round in Hospital, with eleven bots who hunt and flee.
class Round {
public:
    Round() : fight({}, "Hospital", GameType::hide), rules(world().first<HideController>()) {}

    double frame() {
        // In a battle the others come one by one, too.
        if (others < Fight::players - 1) {
            Tess::BCS->object().send("SpawnBot", 1);
            ++others;
        }
        return coreMilliseconds([&] {
            fight.app.frame(frameSeconds);
            glFinish();
        });
    }
    Fight fight;
    Ref<HideController> rules;
    int others = 0;
};

const Bench drawn("twelve avatars in a round in Hospital, with drawing", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(0);
    Round round;
    while (!round.rules->isRunning()) round.frame();

    constexpr float seconds = 24;
    std::vector<double> times;
    for (float now = 0; now < seconds && round.rules->isRunning(); now += frameSeconds) {
        const float part = now / seconds * std::size(way);
        const Vector3 from = way[static_cast<size_t>(part)], to = way[(static_cast<size_t>(part) + 1) % std::size(way)];
        Tess::BCS->ps->Teleport(lerp(from, to, part - std::floor(part)));
        Tess::BCS->ps->rotationX = yawOf(to - from);
        times.push_back(round.frame());
    }
    const Bytes picture = captureScreen();
    std::ofstream("build/bench-infection.png", std::ios::binary)
        .write(reinterpret_cast<const char*>(picture.data()), std::streamsize(picture.size()));
    std::nth_element(times.begin(), times.begin() + static_cast<long>(times.size() / 2), times.end());
    return Row{times[times.size() / 2], "ms of the main core", 6};
});

// The first ones show the map, and weapons and ammunition appear on it when the round begins.
const Bench first("slowest frame of the first seconds in Hospital", [] {
    setLogEcho(LogEcho::problems);
    setQualityLevel(1);
    Round round;
    double slowest = 0;
    for (float left = 5; left > 0; left -= round.rules->isRunning() ? frameSeconds : 0)
        slowest = std::max(slowest, round.frame());
    return Row{slowest, "ms of the main core", 16};
});

}

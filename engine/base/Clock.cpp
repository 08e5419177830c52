#include "engine/base/Clock.h"

#include <algorithm>
#include <chrono>

namespace tess {

namespace {

constexpr double longestFrame = 1.0 / 3;
constexpr int mostFixedSteps = 10;

struct Clocks {
    double game = 0;
    double frame = 0;
    double loadedAt = 0;
    int sceneChanges = 0;
    double fixedDebt = 0;
    float scale = 1;
    uint64_t number = 0;
};
Clocks clocks;

const auto programStart = std::chrono::steady_clock::now();

}

float gameTime() { return static_cast<float>(clocks.game); }
float frameTime() { return static_cast<float>(clocks.frame); }
float timeSinceLoad() { return static_cast<float>(clocks.game - clocks.loadedAt); }
int sceneChanges() { return clocks.sceneChanges; }
uint64_t frameNumber() { return clocks.number; }
float timeScale() { return clocks.scale; }
void setTimeScale(float scale) { clocks.scale = std::max(scale, 0.f); }

float realTime() { return std::chrono::duration<float>(std::chrono::steady_clock::now() - programStart).count(); }

namespace clock {

void beginFrame(double realSeconds) {
    clocks.frame = std::clamp(realSeconds, 0.0, longestFrame) * clocks.scale;
    clocks.game += clocks.frame;
    clocks.fixedDebt += clocks.frame;
    ++clocks.number;
}

void sceneLoaded() {
    clocks.loadedAt = clocks.game;
    ++clocks.sceneChanges;
}

int takeFixedSteps() {
    int steps = static_cast<int>(clocks.fixedDebt / fixedStep);
    clocks.fixedDebt -= steps * static_cast<double>(fixedStep);
    return std::min(steps, mostFixedSteps);
}

float partOfFixedStep() { return static_cast<float>(clocks.fixedDebt / fixedStep); }

void reset() { clocks = {}; }

}

}

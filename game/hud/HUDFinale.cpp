#include "game/hud/HUDFinale.h"

#include "engine/audio/AudioSource.h"
#include "engine/base/Random.h"
#include "game/core/MusicManagerScript.h"
#include "game/core/Tess.h"

#include <utility>

namespace tess {

namespace {

constexpr int lastSeconds = 30, loudSeconds = 10;

}

void HUDFinale::describe(Describe<HUDFinale>& finale) {
    finale.field("clock", &HUDFinale::clock).field("tick", &HUDFinale::tick).field("track", &HUDFinale::track);
}

// Starts only when the clock runs past the last seconds, not when it is set to less.
void HUDFinale::follow(int seconds) {
    const int before = std::exchange(seconds_, seconds);
    if (seconds > lastSeconds || seconds < 0) return end();
    if (before == seconds) return;
    if (before > lastSeconds && before - seconds <= 2) begin();
    if (!isOn_) return;
    beatAt_ = gameTime();
    if (tick && seconds <= loudSeconds) tick->play();
}

void HUDFinale::begin() {
    isOn_ = true;
    if (Tess::MM) Tess::MM->ChangeMusic(track);
}

void HUDFinale::end() {
    if (std::exchange(isOn_, false) && Tess::MM) Tess::MM->ChangeMusic(randomInt(1, track));
}

void HUDFinale::update() {
    constexpr float beat = 0.35f, growth = 0.3f;    // seconds of a beat, and growth as a share of the size
    const float gone = gameTime() - beatAt_;
    clock->transform().setLocalScale(Vector3(1 + growth * std::max(0.f, 1 - gone / beat)));
}

}

#pragma once

#include <cstdint>

namespace tess {

// The clocks of the running frame, in seconds. All but realTime() stand still within a frame, so handlers may compare
// them for equality.
float gameTime();         // scaled, since the program started
float frameTime();        // scaled length of this frame; 0 while the game stands still
float realTime();         // unscaled, since the program started; goes on within a frame
float timeSinceLoad();    // game time since the last scene change
int sceneChanges();       // so far
uint64_t frameNumber();

float timeScale();
void setTimeScale(float scale);
inline constexpr float fixedStep = 0.02f;    // of the physics and its handlers

// The frame loop's side.
namespace clock {
void beginFrame(double realSeconds);    // how long the last frame took
void sceneLoaded();
// Steps of the physics that this frame owes; a stall gives up time instead of catching up for ever.
int takeFixedSteps();
float partOfFixedStep();    // that has passed since the last one, 0 to 1
void reset();
}

}

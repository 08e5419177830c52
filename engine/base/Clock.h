#pragma once

#include <cstdint>

namespace tess {

// The clocks of the running frame, in seconds. All except realTime() have one value throughout a frame, so handlers may
// compare times for equality.
float gameTime();         // scaled, since the program started
float frameTime();        // scaled length of this frame; 0 while the game is paused
float realTime();         // unscaled, since the program started; goes on within a frame
float timeSinceLoad();    // game time since the last scene change
int sceneChanges();       // number of scene changes since the program started
uint64_t frameNumber();

float timeScale();
void setTimeScale(float scale);
inline constexpr float fixedStep = 0.02f;    // seconds between two steps of the physics

// Called by the frame loop only.
namespace clock {
void beginFrame(double realSeconds);    // `realSeconds`: length of the last frame
void sceneLoaded();
// The number of physics steps in this frame. After a long stall the rest of the lost time is dropped.
int takeFixedSteps();
float partOfFixedStep();    // the time since the last physics step as a part of `fixedStep`, 0 to 1
void reset();
}

}

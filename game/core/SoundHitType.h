#pragma once

namespace tess {

// What hits the world, for its sound and its sparks.
enum class SoundHitType { bullet = 0, axe = 1, footSteps = 2, breaking = 3 };

}

#pragma once

namespace tess {

// The kind of an impact on the world, which selects its sound and its sparks.
enum class SoundHitType { bullet = 0, axe = 1, footSteps = 2, breaking = 3 };

}

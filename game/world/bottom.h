#pragma once

namespace tess {

// Objects below this height have fallen out of the world.
inline constexpr float bottomOfTheWorld = -100;

// No avatar is below this height. Copies whose place is unknown are hidden there.
inline constexpr float hiddenBelow = -1000;

}

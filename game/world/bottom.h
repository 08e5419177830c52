#pragma once

namespace tess {

// Objects below this height have fallen out of the world.
inline constexpr float bottomOfTheWorld = -100;

}

#pragma once

namespace tess {

// Whatever gets below this height has fallen out of the world.
inline constexpr float bottomOfTheWorld = -100;

}

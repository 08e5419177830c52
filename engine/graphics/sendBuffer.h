#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

namespace tess {

// Fills the buffer that is bound to `target` anew. When it is filled in each frame, nobody waits for the driver.
void sendBuffer(uint32_t target, std::span<const std::byte> bytes, bool changesOften);

}

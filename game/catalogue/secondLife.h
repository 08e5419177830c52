#pragma once

namespace tess {

// The item that brings a killed zombie back. The battle screen offers it, so it needs no quick slot.
inline constexpr int secondLife = 0;    // number in the catalogue of items

}

#pragma once

#include <string>
#include <utility>

namespace tess {

// Who the player of this device is without any network: "mob@…" and what proves it, both drawn once and kept.
std::pair<std::string, std::string> guestIdentity();

}

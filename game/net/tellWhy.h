#pragma once

#include "engine/wire/Reason.h"

#include <string>

namespace tess {

// The text that tells a player why the relay refused him a room, or ended his stay in one.
std::string tellWhy(wire::Reason reason);

}

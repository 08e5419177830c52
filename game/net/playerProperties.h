#pragma once

#include "engine/base/Value.h"

#include <string>
#include <utility>
#include <vector>

namespace tess {

// What the others in a room see of the player from the start, from his profile.
Table playerProperties();
// By which the realtime service knows him.
std::vector<std::pair<std::string, std::string>> realtimeCredentials();
std::string realtimeVersion();

std::string BuildOnlineSig(std::string text);    // a check value that nobody reads

}

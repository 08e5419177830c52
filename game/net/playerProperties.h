#pragma once

#include "engine/base/Value.h"

#include <string>
#include <utility>
#include <vector>

namespace tess {

// The properties that the other members see from the start. They come from the profile.
Table playerProperties();
// The login of the realtime service.
std::vector<std::pair<std::string, std::string>> realtimeCredentials();
std::string realtimeVersion();

std::string BuildOnlineSig(std::string text);    // sent as "sig"; no program reads it

}

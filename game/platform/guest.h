#pragma once

#include <string>
#include <utility>

namespace tess {

// Id and secret of this device's guest. The id is "mob@…". Both are made once and kept in the settings.
std::pair<std::string, std::string> guestIdentity();

}

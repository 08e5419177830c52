#pragma once

#include <string>

namespace tess {

std::string hostOf(const std::string& address);    // empty for what is no address
// Whether the host's name or number itself says so.
bool isThisMachine(const std::string& host);

}

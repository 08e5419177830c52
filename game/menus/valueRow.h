#pragma once

#include "engine/scene/Object.h"

#include <string>

namespace tess {

// Fills a row of the template screens/value: an icon, a name, a value, and the reason for a change of that value.
void showValue(Object& row, Name icon, const std::string& name, const std::string& value, const std::string& change);

}

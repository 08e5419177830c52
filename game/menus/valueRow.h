#pragma once

#include "engine/scene/Object.h"

#include <string>

namespace tess {

// Fills a line made of screens/value: a picture, what it is, how much of it, and what changes it.
void showValue(Object& row, Name icon, const std::string& name, const std::string& value, const std::string& change);

}

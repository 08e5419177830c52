#pragma once

#include "engine/scene/Object.h"

namespace tess {

// Depth first, parents before their children, as in the file.
bool standsBefore(const Object& a, const Object& b);

}

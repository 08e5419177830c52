#pragma once

#include "engine/base/Value.h"

#include <map>
#include <string>

namespace tess::builder {

// A zip file with its members stored as they are, so that the game reads them without unpacking.
Bytes zip(const std::map<std::string, Bytes>& files);

}

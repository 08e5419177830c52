#pragma once

#include "engine/base/Value.h"

#include <string>

namespace tess {

// The name in a player's properties, cut to a sensible length. Other clients may send a name of any length, or none.
std::string shownName(const Table& properties, const std::string& otherwise = "");
std::string nameWithClan(const std::string& name, const std::string& clanTag);    // "[TAG]name"

}

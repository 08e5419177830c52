#pragma once

#include "engine/base/Value.h"

#include <string>

namespace tess {

// A player's name as his client tells it to the room. Others may send one of any length, or none.
std::string shownName(const Table& properties, const std::string& otherwise = "");
std::string nameWithClan(const std::string& name, const std::string& clanTag);    // "[TAG]name"

}

#pragma once

#include "engine/scene/Object.h"

#include <span>
#include <string_view>

namespace tess {

// Paths as text files and the test driver write them: names joined by "/", from any level. "name[2]" is the second of
// several alike below one parent; a path that begins with "/" starts at the top level.
std::vector<Object*> findPath(std::span<Object* const> tops, std::string_view path);

// The shortest of these paths that leads to the object alone.
std::string pathTo(const Object& object, std::span<Object* const> tops);

}

#pragma once

#include "engine/scene/Object.h"

#include <span>
#include <string_view>

namespace tess {

// Paths as text files and the test driver write them: names joined by "/", from any level. "name[2]" is the second of
// several alike below one parent; a path that begins with "/" starts at the top level.
std::vector<Object*> findPath(std::span<Object* const> tops, std::string_view path);
// Follows a path that begins among these objects, not at any level below them.
std::vector<Object*> followPath(std::span<Object* const> siblings, std::string_view path);

// The component of this class on the object, or else the first one below it: "#buy" is a button, and its label to a field for
// labels. Without a class it is the object itself; throws std::invalid_argument when there is none.
Ref<Referable> partOf(Object& object, std::string_view path, const Type* component);

// A step of a path: the object's name, with a number if others beside it have the same name.
std::string stepTo(const Object& object, std::span<Object* const> siblings);

// The shortest of these paths that leads to the object alone.
std::string pathTo(const Object& object, std::span<Object* const> tops);

}

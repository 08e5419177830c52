#pragma once

#include "engine/scene/Object.h"

#include <string>
#include <string_view>

namespace tess {

// Reads and writes what "PATH:Component.field[2].part" or "PATH:object.position" names, as text. Throws
// std::invalid_argument that says which part of the path is wrong.
std::string readField(std::string_view path);
void writeField(std::string_view path, std::string_view text);

std::vector<Object*> objectsAt(std::string_view path);
Object& objectAt(std::string_view path);    // throws when there is none or more than one
std::string shortestPath(const Object& object);

}

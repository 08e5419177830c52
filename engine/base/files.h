#pragma once

#include "engine/base/Bytes.h"

#include <filesystem>

namespace tess {

// Both throw std::system_error with the path.
Bytes readFile(const std::filesystem::path& path);

enum class Readers { everybody, owner };
// Replaces the file as a whole: whoever reads it, also after a power cut, finds the old or the new one.
void writeFile(const std::filesystem::path& path, ByteView data, Readers readers = Readers::everybody);

}

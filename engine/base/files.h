#pragma once

#include "engine/base/Bytes.h"

#include <filesystem>

namespace tess {

// Both functions throw std::system_error with the path.
Bytes readFile(const std::filesystem::path& path);

enum class Readers { everybody, owner };
// Replaces the file as a whole: readers find the old or the new file, even after a power cut.
void writeFile(const std::filesystem::path& path, ByteView data, Readers readers = Readers::everybody);

}

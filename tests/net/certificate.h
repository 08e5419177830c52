#pragma once

#include <filesystem>

namespace tess {

// Writes a new certificate for "localhost" that vouches for itself, and its key.
void makeCertificate(const std::filesystem::path& certificate, const std::filesystem::path& key);

}

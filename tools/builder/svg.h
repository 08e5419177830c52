#pragma once

#include "engine/base/Bytes.h"

#include <filesystem>

namespace tess::builder {

// The drawing as a PNG file.
Bytes drawSvg(const std::filesystem::path& svg, float pixelsPerUnit);

}

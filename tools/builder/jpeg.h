#pragma once

#include "engine/graphics/Picture.h"

namespace tess::builder {

// For large pictures without clear parts: a tenth of a PNG file.
Bytes encodeJpeg(const Picture& picture);

}

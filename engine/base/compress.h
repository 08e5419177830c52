#pragma once

#include "engine/base/Bytes.h"

namespace tess {

Bytes gzip(ByteView data);
Bytes deflate(ByteView data);    // in the zlib form

// Unpacks a whole buffer, gzip or zlib. Throws std::runtime_error when it is damaged, cut off, or larger than `most`.
Bytes inflate(ByteView packed, size_t most = 256 << 20);

}

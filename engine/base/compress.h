#pragma once

#include "engine/base/Bytes.h"

namespace tess {

Bytes gzip(ByteView data);
Bytes deflate(ByteView data);    // in the zlib format

// Unpacks a whole gzip or zlib buffer. Throws std::runtime_error when the data is damaged, cut off, or larger than `most`.
Bytes inflate(ByteView packed, size_t most = 256 << 20);

}

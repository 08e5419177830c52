#pragma once

#include "engine/base/Bytes.h"

#include <string>

namespace tess {

std::string toHex(ByteView data);     // lower case
std::string md5(ByteView data);       // 32 lower-case hexadecimal digits; a text's are those of its UTF-8 bytes
std::string sha256(ByteView data);    // 64 of them

std::string toBase64(ByteView data);
Bytes fromBase64(std::string_view text);    // with padding; throws std::invalid_argument

// Unpredictable bytes, for ids, secrets and tokens.
Bytes randomBytes(size_t count);
// Takes as long for a wrong secret as for the right one.
bool sameSecret(std::string_view a, std::string_view b);

}

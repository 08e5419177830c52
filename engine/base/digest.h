#pragma once

#include "engine/base/Bytes.h"

#include <string>

namespace tess {

std::string toHex(ByteView data);     // lower case
std::string md5(ByteView data);       // 32 lower-case hexadecimal digits; texts are hashed as UTF-8
std::string sha256(ByteView data);    // 64 lower-case hexadecimal digits

std::string toBase64(ByteView data);
Bytes fromBase64(std::string_view text);    // expects padding; throws std::invalid_argument

// Unpredictable bytes, for ids, secrets and tokens.
Bytes randomBytes(size_t count);
// Compares secrets in the same time whether they are equal or not.
bool sameSecret(std::string_view a, std::string_view b);

}

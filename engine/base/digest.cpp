#include "engine/base/digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace tess {

namespace {

std::string digest(ByteView data, const EVP_MD* kind) {
    uint8_t result[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(data.data(), data.size(), result, &size, kind, nullptr)) throw std::runtime_error("no digest");
    return toHex({result, size});
}

}

std::string toHex(ByteView data) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(data.size() * 2);
    for (uint8_t byte : data) text += {digits[byte >> 4], digits[byte & 15]};
    return text;
}

std::string md5(ByteView data) { return digest(data, EVP_md5()); }
std::string sha256(ByteView data) { return digest(data, EVP_sha256()); }

std::string toBase64(ByteView data) {
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0');    // the function ends its text with a zero
    text.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t*>(text.data()), data.data(), static_cast<int>(data.size())));
    return text;
}

Bytes fromBase64(std::string_view text) {
    Bytes data(text.size() / 4 * 3);
    size_t padding = text.ends_with("==") ? 2 : text.ends_with('=') ? 1 : 0;
    bool whole = text.size() % 4 == 0 && text.substr(0, text.size() - padding).find_first_of("= \t\r\n") == text.npos;
    if (!whole || EVP_DecodeBlock(data.data(), ByteView(text).data(), static_cast<int>(text.size())) < 0)
        throw std::invalid_argument("bad Base64 text of " + std::to_string(text.size()) + " characters");
    data.resize(data.size() - padding);
    return data;
}

Bytes randomBytes(size_t count) {
    Bytes bytes(count);
    if (RAND_bytes(bytes.data(), static_cast<int>(count)) != 1) throw std::runtime_error("the system gives no random bytes");
    return bytes;
}

bool sameSecret(std::string_view a, std::string_view b) {
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}

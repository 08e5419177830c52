#pragma once

#include "services/gameserver/protocol.h"

#include <optional>
#include <stdexcept>

namespace tess {

// Thrown for a request that no proper game sends.
struct BadRequest : std::runtime_error {
    using std::runtime_error::runtime_error;
};

inline constexpr size_t longestForm = 64 * 1024;

// Reads the whole text as a decimal number, which may begin with "-".
std::optional<int64_t> wholeNumber(std::string_view text);

// Decodes "%D0%96". Throws BadRequest when the result isn't valid text.
std::string unescape(std::string_view text);

// The fields of a request, by name. A missing or malformed field throws BadRequest.
class Parameters {
public:
    explicit Parameters(std::string_view form);    // "a=1&b=two+words"

    void checkSignature(std::string_view key) const;
    const std::string& signature() const { return fields_.back().second; }

    const protocol::Fields& fields() const { return fields_; }
    bool has(std::string_view name) const { return find(name); }
    const std::string& text(std::string_view name) const;
    int64_t number(std::string_view name) const;

private:
    const std::string* find(std::string_view name) const;
    protocol::Fields fields_;
};

}

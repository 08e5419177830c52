#pragma once

#include "engine/base/List.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace tess {

// The answer to a purchase: fields separated by "^", the server's time, and a digest that proves the sender.
struct SignedAnswer {
    List<std::string> fields;    // 0 is the status and 2 the balance; the others follow
    int64_t time = 0;            // Unix seconds

    bool isRefused() const { return fields[0] == "1"; }
    // A missing field gives 0 or an empty list. A malformed field throws.
    int64_t number(size_t field) const;
    int money() const { return static_cast<int>(number(2)); }
    List<int64_t> list(size_t field) const;
};

List<int64_t> readNumberList(std::string_view text);    // reads "0;3;1"

// Empty when the digest is wrong.
std::optional<SignedAnswer> readSignedAnswer(std::string_view text, int account, std::string_view key);

}

/*
 * Percent-encodes text byte by byte and joins the fields of a form into one urlencoded line.
 */
#include "engine/net/Form.h"

#include <cctype>

namespace tess {

std::string escapeForAddress(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string result;
    for (char sign : text) {
        // isalnum must not get a negative number. An é in UTF-8 is two bytes and becomes %C3%A9.
        auto byte = static_cast<uint8_t>(sign);
        if (byte < 128 && (std::isalnum(byte) || std::string_view("-._~").find(sign) != std::string_view::npos))
            result += sign;
        else
            result += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return result;
}

std::string Form::encoded() const {
    auto escape = [](std::string_view text) {
        std::string result;
        // Blanks become + here, before escaping could make them %20; a real plus becomes %2B.
        for (size_t blank; (blank = text.find(' ')) != text.npos; text.remove_prefix(blank + 1))
            result += escapeForAddress(text.substr(0, blank)) + "+";
        return result + escapeForAddress(text);
    };
    std::string result;
    for (const auto& [name, value] : fields_) result += (result.empty() ? "" : "&") + escape(name) + "=" + escape(value);
    return result;
}

}

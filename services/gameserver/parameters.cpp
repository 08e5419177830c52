#include "services/gameserver/parameters.h"

#include "engine/base/utf8.h"

#include <algorithm>
#include <charconv>

namespace tess {

namespace {

constexpr size_t mostFields = 64;
constexpr size_t longestName = 32;

bool isName(std::string_view text) {
    auto fits = [](char sign) {
        return (sign >= 'a' && sign <= 'z') || (sign >= 'A' && sign <= 'Z') || (sign >= '0' && sign <= '9') || sign == '_';
    };
    return !text.empty() && text.size() <= longestName && std::ranges::all_of(text, fits);
}

bool isText(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        char32_t character = readCharacter(text, at);
        if (character == 0 || character == 0xFFFD) return false;
    }
    return true;
}

}

std::string unescape(std::string_view escaped) {
    std::string text;
    for (size_t i = 0; i < escaped.size(); ++i) {
        if (escaped[i] != '%') {
            text += escaped[i];
            continue;
        }
        uint8_t byte = 0;
        const char* end = escaped.data() + std::min(i + 3, escaped.size());
        auto [read, error] = std::from_chars(escaped.data() + i + 1, end, byte, 16);
        if (error != std::errc() || read != escaped.data() + i + 3) throw BadRequest("a broken escape");
        text += static_cast<char>(byte);
        i += 2;
    }
    if (!isText(text)) throw BadRequest("a value that is no text");
    return text;
}

std::optional<int64_t> wholeNumber(std::string_view text) {
    int64_t number = 0;
    auto [read, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (text.empty() || error != std::errc() || read != text.data() + text.size()) return std::nullopt;
    return number;
}

Parameters::Parameters(std::string_view form) {
    if (form.size() > longestForm) throw BadRequest("a form that is too long");
    for (bool more = true; more;) {
        size_t end = form.find('&');
        more = end != form.npos;
        std::string_view field = form.substr(0, end);
        form.remove_prefix(more ? end + 1 : form.size());

        size_t middle = field.find('=');
        std::string_view name = field.substr(0, middle);
        if (middle == field.npos || !isName(name)) throw BadRequest("a field without a name");
        if (has(name)) throw BadRequest("two fields " + std::string(name));
        if (fields_.size() == mostFields) throw BadRequest("too many fields");
        std::string value(field.substr(middle + 1));
        std::ranges::replace(value, '+', ' ');
        fields_.emplace_back(name, unescape(value));
    }
}

void Parameters::checkSignature(std::string_view key) const {
    protocol::Fields signedOnes(fields_.begin(), fields_.end() - 1);
    if (fields_.back().first != "sig" || !sameSecret(signature(), protocol::signature(signedOnes, key)))
        throw BadRequest("a wrong signature");
}

const std::string* Parameters::find(std::string_view name) const {
    for (const auto& [other, value] : fields_) {
        if (other == name) return &value;
    }
    return nullptr;
}

const std::string& Parameters::text(std::string_view name) const {
    if (const std::string* value = find(name)) return *value;
    throw BadRequest("no field " + std::string(name));
}

int64_t Parameters::number(std::string_view name) const {
    if (auto number = wholeNumber(text(name))) return *number;
    throw BadRequest("no number in " + std::string(name));
}

}

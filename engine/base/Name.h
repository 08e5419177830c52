#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace tess {

// A text that is compared, hashed and copied as a number: methods, fields, tags, templates, sprites.
// Keep names that are used at a high rate in a `static const Name`, since making one looks the text up.
class Name {
public:
    constexpr Name() = default;
    Name(std::string_view text);
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}

    // The name when somebody has made it, otherwise the empty one: for texts from outside, since names are kept for ever.
    static Name find(std::string_view text);

    const std::string& text() const;
    bool empty() const { return id_ == 0; }
    uint32_t id() const { return id_; }

    friend bool operator==(Name a, Name b) { return a.id_ == b.id_; }

private:
    uint32_t id_ = 0;
};

}

template<>
struct std::hash<tess::Name> {
    size_t operator()(tess::Name name) const noexcept { return name.id(); }
};

#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace tess {

// A text that is compared, hashed and copied as a number: names of methods, fields, tags, templates and sprites.
// Making a Name looks its text up, so keep names in a `static const Name` where they are used at a high rate.
class Name {
public:
    constexpr Name() = default;
    Name(std::string_view text);
    Name(const char* text) : Name(std::string_view(text)) {}
    Name(const std::string& text) : Name(std::string_view(text)) {}

    // The existing name with this text, otherwise the empty name. Use it for texts from outside: names are never freed.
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

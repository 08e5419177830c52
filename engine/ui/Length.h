#pragma once

#include "engine/base/FieldType.h"

namespace tess {

// A length or a margin on the screen: units, a part of what surrounds the widget, or both. In files "12", "50%" or
// "50%-6"; an empty text is one that nobody gave.
struct Length {
    float units = 0;
    float part = 0;
    bool given = false;

    Length() = default;
    Length(float units) : units(units), given(true) {}
    Length(float part, float units) : units(units), part(part), given(true) {}
    float of(float whole) const { return part == 0 ? units : units + part * whole; }

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    friend bool operator==(const Length&, const Length&) = default;
};

// The free space inside a frame: "12", "16 10" (sides, then above and below) or "16 16 10 4" (left, right, top, bottom).
struct Padding {
    float left = 0, right = 0, top = 0, bottom = 0;

    Padding() = default;
    Padding(float all) : Padding(all, all) {}
    Padding(float sides, float ends) : left(sides), right(sides), top(ends), bottom(ends) {}
    Vector2 size() const { return {left + right, top + bottom}; }

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    friend bool operator==(const Padding&, const Padding&) = default;
};

}

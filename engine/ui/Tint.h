#pragma once

#include "engine/base/FieldType.h"

namespace tess {

// The colour of a widget. Files give it as "#RRGGBB" or by its name in the look, "amber" or "panel 86%". A label without
// one takes the colour for texts of the frame it stands on.
struct Tint {
    Color color;
    std::string text;    // as it was written
    bool given = false;

    Tint() = default;
    Tint(Color color) : color(color), given(true) {}

    void parse(std::string_view text, Links& links);
    std::string print(Links& links) const;
    friend bool operator==(const Tint& a, const Tint& b) { return a.given == b.given && a.color == b.color; }
};

}

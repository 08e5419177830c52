#pragma once

#include "engine/base/Type.h"
#include "engine/base/Value.h"
#include "engine/graphics/FontFace.h"

#include <memory>

namespace tess {

enum class FontStyle : uint8_t { regular, bold, italic, boldItalic };
inline EnumNames enumNames(FontStyle) {
    return {{"regular", 0}, {"bold", 1}, {"italic", 2}, {"boldItalic", 3}};
}

// A family of letters: a regular face, a bold one, and both slanted.
class Font : public Resource {
    RECORD(Font, Resource)

public:
    Font() = default;
    // What font files hold; without a bold one the regular one serves for both. Throws when they are no fonts.
    explicit Font(Bytes regular, Bytes bold = {});

    // Measures, as parts of the font's size. They are the same for every size and need no display.
    float ascent() const { return face(FontStyle::regular).ascent(); } // from the baseline to the top of a line
    float lineHeight() const { return face(FontStyle::regular).lineHeight(); }
    float advance(char32_t character, FontStyle style) const { return face(style).advance(character); }
    float kerning(char32_t left, char32_t right, FontStyle style) const { return face(style).kerning(left, right); }

private:
    const FontFace& face(FontStyle style) const;

    std::unique_ptr<FontFace> regular_, bold_;
};

} // namespace tess

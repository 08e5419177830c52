#pragma once

#include "engine/base/Type.h"
#include "engine/base/Value.h"
#include "engine/graphics/GlyphAtlas.h"

#include <memory>
#include <unordered_map>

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

    // A letter for a size in pixels, drawn for the place where its pen stands: small ones for quarters of a pixel, large
    // ones for whole ones. The pen moves to the pixel that the picture counts from.
    const Glyph& glyph(char32_t character, FontStyle style, float pixelSize, float& penX) const;
    // For texts in the world, which are seen at every size: drawn once for this one, with smaller copies.
    static constexpr float worldPixelSize = 48;
    const Glyph& worldGlyph(char32_t character, FontStyle style) const;

private:
    const FontFace& face(FontStyle style) const;
    const Glyph& findGlyph(char32_t character, FontStyle style, int quarterPixels, int shift, GlyphAtlas& atlas) const;

    std::unique_ptr<FontFace> regular_, bold_;
    mutable std::unordered_map<uint64_t, Glyph> glyphs_;
};

// Play, from the content; none where there is no content.
Asset<Font>& defaultFont();

}

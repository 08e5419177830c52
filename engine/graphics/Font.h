#pragma once

#include "engine/base/Type.h"
#include "engine/base/Value.h"
#include "engine/graphics/GlyphAtlas.h"

#include <memory>
#include <unordered_map>

namespace tess {

enum class FontStyle : uint8_t { regular, bold, italic, boldItalic };
inline EnumNames enumNames(FontStyle) { return {{"regular", 0}, {"bold", 1}, {"italic", 2}, {"boldItalic", 3}}; }

// A family of letters: a regular face, a bold one, and both slanted.
class Font : public Resource {
    RECORD(Font, Resource)

public:
    Font() = default;
    // Takes the bytes of font files. Without a bold one the regular one serves for both. Throws when the bytes are no fonts.
    explicit Font(Bytes regular, Bytes bold = {});

    // These lengths are parts of the font's size, so they are the same for every size. They need no display.
    float ascent() const { return face(FontStyle::regular).ascent(); }    // from the baseline to the top of a line
    float lineHeight() const { return face(FontStyle::regular).lineHeight(); }
    float advance(char32_t character, FontStyle style) const { return face(style).advance(character); }
    float kerning(char32_t left, char32_t right, FontStyle style) const { return face(style).kerning(left, right); }

    // A letter for a size in pixels. Small letters are drawn for quarters of a pixel, large ones for whole ones; `penX` moves
    // to the pixel from which the letter's picture is measured.
    const Glyph& glyph(char32_t character, FontStyle style, float pixelSize, float& penX) const;
    // The size for texts in the world, which are seen at every distance: letters are drawn once, with smaller copies.
    static constexpr float worldPixelSize = 48;
    const Glyph& worldGlyph(char32_t character, FontStyle style) const;

private:
    const FontFace& face(FontStyle style) const;
    const Glyph& findGlyph(char32_t character, FontStyle style, int quarterPixels, int shift, GlyphAtlas& atlas) const;

    std::unique_ptr<FontFace> regular_, bold_;
    mutable std::unordered_map<uint64_t, Glyph> glyphs_;
};

// The font Play from the content; none without content.
Asset<Font>& defaultFont();

}

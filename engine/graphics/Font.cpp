#include "engine/graphics/Font.h"

#include "engine/assets/Bundle.h"
#include "engine/base/ByteReader.h"

#include <cmath>

namespace tess {

namespace {

bool isBold(FontStyle style) { return style == FontStyle::bold || style == FontStyle::boldItalic; }
bool isSlanted(FontStyle style) { return style == FontStyle::italic || style == FontStyle::boldItalic; }

// The atlas of all fonts, so that a screen full of text takes few draw calls. It is never destroyed, since the graphics card
// can't be called at the program's end.
GlyphAtlas& screenAtlas() {
    static GlyphAtlas& atlas = *new GlyphAtlas(false);
    return atlas;
}
GlyphAtlas& worldAtlas() {
    static GlyphAtlas& atlas = *new GlyphAtlas(true);
    return atlas;
}

// Reads the content builder's format: the regular face with its size in front, then the bold one, which may be missing.
Asset<Resource> readFont(Bytes bytes, const std::string&) {
    ByteReader reader(bytes);
    Bytes regular = reader.readBytes(reader.read<uint32_t>());
    return make<Font>(std::move(regular), reader.readBytes(reader.left()));
}
const AssetReader fonts("font", &Font::staticType, readFont);

}

void Font::describe(Describe<Font>&) {}

Font::Font(Bytes regular, Bytes bold) : regular_(std::make_unique<FontFace>(std::move(regular))) {
    if (!bold.empty()) bold_ = std::make_unique<FontFace>(std::move(bold));
}

const FontFace& Font::face(FontStyle style) const {
    if (!regular_) throw std::logic_error("font " + path() + " has no letters");
    return isBold(style) && bold_ ? *bold_ : *regular_;
}

const Glyph& Font::glyph(char32_t character, FontStyle style, float pixelSize, float& penX) const {
    constexpr float large = 32;
    const float steps = pixelSize < large ? 4 : 1;
    const float place = std::round(penX * steps) / steps;
    penX = std::floor(place);
    return findGlyph(character, style, std::max(roundedToInt(pixelSize * 4), 4), static_cast<int>((place - penX) * 4),
                     screenAtlas());
}

const Glyph& Font::worldGlyph(char32_t character, FontStyle style) const {
    return findGlyph(character, style, roundedToInt(worldPixelSize * 4), 0, worldAtlas());
}

const Glyph& Font::findGlyph(char32_t character, FontStyle style, int quarterPixels, int shift, GlyphAtlas& atlas) const {
    uint64_t key = uint64_t(quarterPixels) << 32 | uint64_t(&atlas == &worldAtlas()) << 31 | character << 4 |
                   static_cast<uint32_t>(style) << 2 | static_cast<uint32_t>(shift);
    auto [found, isNew] = glyphs_.try_emplace(key);
    if (isNew)
        found->second = atlas.add(face(style).draw(character, float(quarterPixels) / 4, float(shift) / 4, isSlanted(style)));
    return found->second;
}

Asset<Font>& defaultFont() {
    static Asset<Font>& play = *new Asset<Font>;
    if (!play) play = findAsset<Font>("fonts/play");
    return play;
}

}

#include "engine/graphics/FontFace.h"

#include <algorithm>
#include <ft2build.h>
#include <stdexcept>
#include FT_ADVANCES_H
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include FT_TRUETYPE_TABLES_H
#include FT_TRUETYPE_TAGS_H

namespace tess {

namespace {

FT_Library library() {
    static FT_Library library = [] {
        FT_Library made;
        if (FT_Init_FreeType(&made)) throw std::runtime_error("FreeType does not start");
        return made;
    }();
    return library;
}

}

FontFace::FontFace(Bytes file) : file_(std::move(file)) {
    FT_Face face;
    if (FT_New_Memory_Face(library(), file_.data(), static_cast<FT_Long>(file_.size()), 0, &face) != 0)
        throw std::runtime_error("not a font file");
    face_ = {face, FT_Done_Face};
    if (!FT_IS_SCALABLE(face)) throw std::runtime_error("not a font of outlines");
    float unit = 1.0f / face->units_per_EM;
    ascent_ = face->ascender * unit;
    lineHeight_ = face->height * unit;
    for (char32_t character = 0; character < common_.size(); ++character) common_[character] = readLetter(character);
    readKerning();
}

FontFace::Letter FontFace::readLetter(char32_t character) const {
    uint32_t glyph = FT_Get_Char_Index(face_.get(), character);
    FT_Fixed advance = 0;
    FT_Get_Advance(face_.get(), glyph, FT_LOAD_NO_SCALE, &advance);
    return {glyph, static_cast<float>(advance) / face_->units_per_EM};
}

// Reads the newer form of the kerning table, which Play has; FreeType reads only the older one.
void FontFace::readKerning() {
    FT_ULong size = 0;
    if (FT_Load_Sfnt_Table(face_.get(), TTAG_kern, 0, nullptr, &size) != 0) return;
    Bytes table(size);
    if (FT_Load_Sfnt_Table(face_.get(), TTAG_kern, 0, table.data(), &size) != 0) return;
    auto read16 = [&](size_t at) -> uint16_t { return at + 2 <= size ? table[at] << 8 | table[at + 1] : 0; };
    auto read32 = [&](size_t at) -> uint32_t { return read16(at) << 16 | read16(at + 2); };
    auto kerning = [&](size_t at) { return static_cast<float>(static_cast<int16_t>(read16(at))) / face_->units_per_EM; };
    if (read32(0) != 0x00010000) return;

    auto glyphs = static_cast<size_t>(face_->num_glyphs);
    size_t start = 8;
    for (uint32_t left = read32(4); left > 0 && start + 16 <= size; --left, start += std::max(read32(start), 8u)) {
        uint16_t format = read16(start + 4);
        if (format == 0 && pairs_.empty()) {
            firstPair_.assign(glyphs + 1, 0);
            size_t count = std::min<size_t>(read16(start + 8), (size - start - 16) / 6);
            for (size_t i = 0; i < count; ++i) {
                size_t at = start + 16 + i * 6;
                pairs_.push_back({read16(at + 2), kerning(at + 4)});
                if (size_t glyph = read16(at); glyph < glyphs) firstPair_[glyph + 1] = i + 1;
            }
            for (size_t glyph = 1; glyph <= glyphs; ++glyph)
                firstPair_[glyph] = std::max(firstPair_[glyph], firstPair_[glyph - 1]);
        } else if (format == 2 && classKerning_.empty()) {
            // Classes are stored as byte offsets into the values: rows for the left glyph, columns for the right one.
            size_t rowBytes = std::max<size_t>(read16(start + 8), 2);
            size_t values = read16(start + 14);
            auto readClasses = [&](size_t at, auto toClass) {
                std::vector<uint16_t> classes(glyphs, 0);
                size_t first = read16(at);
                for (size_t i = 0; i < read16(at + 2) && first + i < glyphs; ++i)
                    classes[first + i] = toClass(read16(at + 4 + i * 2));
                return classes;
            };
            rightClasses_ = rowBytes / 2;
            leftClass_ = readClasses(start + read16(start + 10),
                                     [&](size_t offset) { return offset < values ? 0 : (offset - values) / rowBytes; });
            rightClass_ =
                readClasses(start + read16(start + 12), [&](size_t offset) { return std::min(offset, rowBytes - 2) / 2; });
            size_t rows = *std::max_element(leftClass_.begin(), leftClass_.end()) + 1;
            for (size_t i = 0; i < rows * rightClasses_; ++i) classKerning_.push_back(kerning(start + values + i * 2));
        }
    }
}

float FontFace::kerning(char32_t left, char32_t right) const {
    uint32_t leftGlyph = letter(left).glyph, rightGlyph = letter(right).glyph;
    float sum = 0;
    if (!pairs_.empty()) {
        for (uint32_t i = firstPair_[leftGlyph]; i < firstPair_[leftGlyph + 1]; ++i) {
            if (pairs_[i].right == rightGlyph) sum += pairs_[i].kerning;
        }
    }
    if (!classKerning_.empty()) sum += classKerning_[leftClass_[leftGlyph] * rightClasses_ + rightClass_[rightGlyph]];
    return sum;
}

FontFace::Picture FontFace::draw(char32_t character, float pixelSize, float shift, bool slanted) const {
    FT_Face face = face_.get();
    FT_Set_Char_Size(face, 0, static_cast<FT_F26Dot6>(pixelSize * 64), 0, 0);
    // Light hinting aligns letters to whole rows and keeps their widths.
    if (FT_Load_Glyph(face, letter(character).glyph, FT_LOAD_TARGET_LIGHT | FT_LOAD_FORCE_AUTOHINT | FT_LOAD_NO_BITMAP) != 0)
        return {};
    if (slanted) {
        FT_Matrix slant{0x10000, 0x3800, 0, 0x10000};
        FT_Outline_Transform(&face->glyph->outline, &slant);
    }
    FT_Outline_Translate(&face->glyph->outline, static_cast<FT_Pos>(shift * 64), 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    Picture picture{face->glyph->bitmap_left,
                    face->glyph->bitmap_top,
                    static_cast<int>(bitmap.width),
                    static_cast<int>(bitmap.rows),
                    {}};
    picture.coverage.reserve(picture.width * picture.height);
    for (int row = 0; row < picture.height; ++row) {
        const uint8_t* pixels = bitmap.buffer + row * bitmap.pitch;
        picture.coverage.insert(picture.coverage.end(), pixels, pixels + bitmap.width);
    }
    return picture;
}

}

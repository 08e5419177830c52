#pragma once

#include "engine/base/Value.h"

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

struct FT_FaceRec_;

namespace tess {

// The letters of one font file: their widths, and their pictures in black on white.
class FontFace {
public:
    explicit FontFace(Bytes file);    // throws when the bytes are no font
    FontFace(const FontFace&) = delete;

    // These lengths are parts of the font's size, so they are the same for every size.
    float ascent() const { return ascent_; }
    float lineHeight() const { return lineHeight_; }
    float advance(char32_t character) const { return letter(character).advance; }
    float kerning(char32_t left, char32_t right) const;    // mostly negative: "AV"

    struct Picture {
        int left = 0, top = 0;    // from the pen to the upper left corner, y up
        int width = 0, height = 0;
        std::vector<uint8_t> coverage;
    };
    // `shift` moves the letter right by a part of a pixel.
    Picture draw(char32_t character, float pixelSize, float shift, bool slanted) const;

private:
    struct Letter {
        uint32_t glyph;
        float advance;
    };
    Letter letter(char32_t character) const {
        return character < common_.size() ? common_[character] : readLetter(character);
    }
    Letter readLetter(char32_t character) const;
    void readKerning();

    Bytes file_;
    std::shared_ptr<FT_FaceRec_> face_;
    float ascent_, lineHeight_;
    std::array<Letter, 0x530> common_;    // Latin, Greek and Cyrillic

    // The kerning of single pairs, sorted, with the index of each glyph's first pair, and the kerning of classes of glyphs.
    struct Pair {
        uint16_t right;
        float kerning;
    };
    std::vector<Pair> pairs_;
    std::vector<uint32_t> firstPair_;
    std::vector<uint16_t> leftClass_, rightClass_;
    std::vector<float> classKerning_;
    size_t rightClasses_ = 0;
};

}

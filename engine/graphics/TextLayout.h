#pragma once

#include "engine/graphics/Font.h"

#include <limits>
#include <string>
#include <string_view>
#include <vector>

// Lays text out in lines. `[FF8000]` starts a colour, `[-]` returns to the colour before; other brackets are text.
namespace tess {

class Batch;

enum class Alignment { left = 1, center = 2, right = 3 };
inline EnumNames enumNames(Alignment) { return {{"left", 1}, {"center", 2}, {"right", 3}}; }

struct TextFormat {
    Asset<Font> font;
    float size = 16;
    FontStyle style = FontStyle::regular;
    float lineSpacing = 0;    // added to the font's own line height
    bool markup = true;

    float lineHeight() const { return font->lineHeight() * size + lineSpacing; }
};

inline constexpr float unlimited = std::numeric_limits<float>::infinity();

// Where each letter stands: x to the right, y down from the upper left corner of the text.
struct TextLayout {
    struct Letter {
        char32_t character;
        uint32_t source;    // position of the letter's first byte in the text
        Vector2 pen;        // on the baseline
        float advance;
        Color32 color;    // alpha 0: the text's own colour
    };
    struct Line {
        size_t begin, end;                // letters
        size_t sourceBegin, sourceEnd;    // bytes of the text, without the blank or the line feed that ended the line
        float x, width;
    };
    std::vector<Letter> letters;
    std::vector<Line> lines;    // has at least one line
    Vector2 size{0};
    bool splitsWords = false;    // true when a word was wider than a line
};

// Lines break at blanks, and within words that are wider than a line. They are aligned within `width`, or within the widest
// line if no width is given.
TextLayout layOut(std::string_view text, const TextFormat& format, float width = unlimited,
                  Alignment alignment = Alignment::left);
Vector2 measure(std::string_view text, const TextFormat& format, float width = unlimited);

// Adds the letters to a batch whose y axis points up. Letters are drawn for `pixelSize`; on the screen, `topLeft` is a
// whole pixel. Letters without a colour of their own get `color`; its alpha applies to all letters.
void addText(Batch& batch, const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color32 color,
             float pixelsPerUnit = 1);
// Adds a text to the world, where it is seen at every size.
void addWorldText(Batch& batch, const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color32 color);

// The text with line feeds where layOut() breaks it. Each line closes its colours and the next one opens them again: lines
// can be shown one by one.
std::string wrap(std::string_view text, const TextFormat& format, float width);

// The text without markup. The result contains nothing that would read as markup.
std::string strip(std::string_view text);

// The largest size up to the format's, in steps of one, at which the text fits into a box without splitting words.
float fittingSize(std::string_view text, TextFormat format, Vector2 box, bool wraps, float smallest = 6);

}

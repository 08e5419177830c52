#include "engine/graphics/TextLayout.h"

#include "engine/base/utf8.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Texture.h"

#include <charconv>
#include <cmath>

namespace tess {

namespace {

struct Tag {
    size_t length = 0;    // 0: the bracket is text
    bool closes = false;
    Color32 color;
};

Tag readTag(std::string_view text, size_t at) {
    if (text[at] != '[') return {};
    if (text.substr(at, 3) == "[-]") return {3, true, {}};
    if (text.size() < at + 8 || text[at + 7] != ']') return {};
    uint32_t color;
    const char* end = text.data() + at + 7;
    if (std::from_chars(text.data() + at + 1, end, color, 16).ptr != end) return {};
    return {
        8, false, {static_cast<uint8_t>(color >> 16), static_cast<uint8_t>(color >> 8), static_cast<uint8_t>(color), 255}};
}

bool isBlank(char32_t character) { return character == ' ' || character == '\t'; }

class Breaker {
public:
    Breaker(TextLayout& into, const TextFormat& format, float width)
        : into_(into), font_(*format.font), format_(format), width_(width + format.size * 0.001f) {}

    void run(std::string_view text) {
        std::vector<Color32> colors{{0, 0, 0, 0}};
        for (size_t at = 0; at < text.size();) {
            if (Tag tag = format_.markup ? readTag(text, at) : Tag(); tag.length > 0) {
                if (!tag.closes)
                    colors.push_back(tag.color);
                else if (colors.size() > 1)
                    colors.pop_back();
                at += tag.length;
                continue;
            }
            size_t source = at;
            char32_t character = readCharacter(text, at);
            if (character == '\n')
                endLine(into_.letters.size(), source, at);
            else if (character >= ' ' || character == '\t')
                add(character, source, colors.back());
        }
        endLine(into_.letters.size(), text.size(), text.size());
    }

private:
    void add(char32_t character, size_t source, Color32 color) {
        auto& letters = into_.letters;
        float advance = character == '\t' ? 4 * font_.advance(' ', format_.style) : font_.advance(character, format_.style);
        if (letters.size() > begin_) x_ += font_.kerning(letters.back().character, character, format_.style) * format_.size;
        letters.push_back({character, static_cast<uint32_t>(source), {x_, 0}, advance * format_.size, color});
        x_ += letters.back().advance;
        if (isBlank(character))
            blank_ = letters.size();    // the letter after the blank
        else if (x_ > width_ && letters.size() - begin_ > 1)
            breakLine();
    }

    // Ends the line before the word that doesn't fit, and puts the word on the next line.
    void breakLine() {
        auto& letters = into_.letters;
        if (blank_ > begin_) {
            uint32_t blankSource = letters[blank_ - 1].source;
            letters.erase(letters.begin() + static_cast<ptrdiff_t>(blank_) - 1);
            endLine(blank_ - 1, blankSource, blankSource + 1);
        } else {
            into_.splitsWords = true;
            endLine(letters.size() - 1, letters.back().source, letters.back().source);
        }
        float moved = letters[begin_].pen.x;
        for (size_t i = begin_; i < letters.size(); ++i) letters[i].pen.x -= moved;
        x_ = letters.back().pen.x + letters.back().advance;
        if (x_ > width_ && letters.size() - begin_ > 1) breakLine();
    }

    void endLine(size_t end, size_t sourceEnd, size_t nextSource) {
        size_t lastInk = end;
        while (lastInk > begin_ && isBlank(into_.letters[lastInk - 1].character)) --lastInk;
        float width = lastInk > begin_ ? into_.letters[lastInk - 1].pen.x + into_.letters[lastInk - 1].advance : 0;
        into_.lines.push_back({begin_, end, sourceBegin_, sourceEnd, 0, width});
        into_.size.x = std::max(into_.size.x, width);
        begin_ = blank_ = end;
        sourceBegin_ = nextSource;
        x_ = 0;
    }

    TextLayout& into_;
    const Font& font_;
    const TextFormat& format_;
    float width_;
    float x_ = 0;
    size_t begin_ = 0;    // first letter of the line
    size_t blank_ = 0;    // the line can end before this letter; begin_: nowhere
    size_t sourceBegin_ = 0;
};

void layOut(TextLayout& into, std::string_view text, const TextFormat& format, float width) {
    into.letters.clear();
    into.lines.clear();
    into.size = {0, 0};
    into.splitsWords = false;
    Breaker(into, format, width).run(text);
    into.size.y = into.lines.size() * format.lineHeight() - format.lineSpacing;
}

TextLayout& scratch() {
    thread_local TextLayout layout;
    return layout;
}

}

TextLayout layOut(std::string_view text, const TextFormat& format, float width, Alignment alignment) {
    TextLayout layout;
    layout.letters.reserve(text.size());
    layOut(layout, text, format, width);
    float room = width == unlimited ? layout.size.x : width;
    float baseline = format.font->ascent() * format.size;
    for (auto& line : layout.lines) {
        line.x = alignment == Alignment::left ? 0 : (room - line.width) * (alignment == Alignment::center ? 0.5f : 1.0f);
        for (size_t i = line.begin; i < line.end; ++i) layout.letters[i].pen += Vector2(line.x, baseline);
        baseline += format.lineHeight();
    }
    return layout;
}

Vector2 measure(std::string_view text, const TextFormat& format, float width) {
    layOut(scratch(), text, format, width);
    return scratch().size;
}

namespace {

template<class FindGlyph>
void addLetters(Batch& batch, const TextLayout& layout, Vector2 topLeft, Color32 color, float pixelsPerUnit,
                FindGlyph findGlyph) {
    float unit = 1 / pixelsPerUnit;
    for (const auto& letter : layout.letters) {
        Vector2 pen = letter.pen * pixelsPerUnit;
        const Glyph& glyph = findGlyph(letter.character, pen);
        if (!glyph.texture) continue;
        Color32 own = letter.color.a > 0 ? letter.color : color;
        own.a = color.a;
        batch.use(glyph.texture);
        batch.add({topLeft.x + (pen.x + glyph.pixels.x) * unit, topLeft.y + (glyph.pixels.y - pen.y) * unit,
                   glyph.pixels.width * unit, glyph.pixels.height * unit},
                  glyph.uv, own);
    }
}

}

void addText(Batch& batch, const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color32 color,
             float pixelsPerUnit) {
    addLetters(batch, layout, topLeft, color, pixelsPerUnit, [&](char32_t character, Vector2& pen) -> const Glyph& {
        const Glyph& glyph = format.font->glyph(character, format.style, format.size * pixelsPerUnit, pen.x);
        pen.y = std::round(pen.y);
        return glyph;
    });
}

void addWorldText(Batch& batch, const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color32 color) {
    addLetters(
        batch, layout, topLeft, color, Font::worldPixelSize / format.size,
        [&](char32_t character, Vector2&) -> const Glyph& { return format.font->worldGlyph(character, format.style); });
}

std::string wrap(std::string_view text, const TextFormat& format, float width) {
    layOut(scratch(), text, format, width);
    std::string wrapped;
    std::vector<std::string_view> open;
    size_t at = 0;
    auto follow = [&](size_t end, bool show) {
        while (at < end) {
            Tag tag = format.markup ? readTag(text, at) : Tag();
            size_t length = std::max<size_t>(tag.length, 1);
            if (tag.length > 0 && !tag.closes)
                open.push_back(text.substr(at, length));
            else if (tag.closes && !open.empty())
                open.pop_back();
            if (show) wrapped += text.substr(at, length);
            at += length;
        }
    };
    for (const auto& line : scratch().lines) {
        follow(line.sourceBegin, false);
        if (&line != &scratch().lines.front()) wrapped += '\n';
        for (std::string_view tag : open) wrapped += tag;
        follow(line.sourceEnd, true);
        for (size_t i = 0; i < open.size(); ++i) wrapped += "[-]";
    }
    return wrapped;
}

std::string strip(std::string_view text) {
    std::string plain;
    for (char character : text) {
        plain += character;
        if (character != ']') continue;
        // Removing a tag can form a new one from its neighbours. So the result is searched, not the input.
        for (size_t length : {3, 8}) {
            if (plain.size() >= length && readTag(plain, plain.size() - length).length == length) {
                plain.resize(plain.size() - length);
                break;
            }
        }
    }
    return plain;
}

float fittingSize(std::string_view text, TextFormat format, Vector2 box, bool wraps, float smallest) {
    for (; format.size > smallest; format.size -= 1) {
        layOut(scratch(), text, format, wraps ? box.x : unlimited);
        const TextLayout& layout = scratch();
        if (layout.size.x <= box.x && layout.size.y <= box.y && !layout.splitsWords) return format.size;
    }
    return std::min(format.size, smallest);
}

}

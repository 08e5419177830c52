#pragma once

#include "engine/graphics/TextLayout.h"
#include "engine/ui/Widget.h"
#include "engine/ui/arrange.h"

namespace tess {

// Treatment of a text that is too large for its label. A label without a width or height of its own takes as much as
// the text needs.
enum class Overflow : uint8_t { shrink, cut, grow };    // grow: over its sides, its given size counts for nothing
inline EnumNames enumNames(Overflow) { return {{"shrink", 0}, {"cut", 1}, {"grow", 2}}; }

// A text, with markup: "[FFB52E]12[-] coins".
class Label : public Widget {
    COMPONENT(Label, Widget)

public:
    static Label& standIn() { return standInOf<Label>(); }

    const std::string& text() const { return text_; }
    void setText(std::string text);
    float fontSize() const { return fontSize_; }
    void setFontSize(float units) { change(fontSize_, units); }
    float shownFontSize() const;    // after shrinking
    Rect shownRect() const;         // around the letters, in the space of the object
    bool isCut() const;             // some of the text has no room
    FontStyle style() const { return style_; }
    void setStyle(FontStyle style) { change(style_, style); }
    Asset<Font> font() const;    // that of the look, when it has none of its own
    void setFont(Asset<Font> font) { change(font_, std::move(font)); }
    bool hasFont() const { return bool(font()); }
    float lineSpacing() const { return lineSpacing_; }
    void setLineSpacing(float units) { change(lineSpacing_, units); }
    int lines() const { return lines_; }    // at most; 0: as many as it takes
    void setLines(int lines) { change(lines_, lines); }
    Align align() const { return align_; }
    void setAlign(Align align) { change(align_, align); }
    AlignY alignY() const { return alignY_; }
    void setAlignY(AlignY align) { change(alignY_, align); }
    Overflow overflow() const { return overflow_; }
    void setOverflow(Overflow overflow) { change(overflow_, overflow); }

    bool markup() const { return markup_; }
    void setMarkup(bool markup) { change(markup_, markup); }

    TextFormat format() const;    // for measuring and wrapping as it does

    // Between bytes of the text and places on its first line, in the space of the object.
    float placeOf(size_t byte) const;
    size_t byteAt(float place) const;

protected:
    Wanted contents(Vector2 room) const override;
    bool isEmpty() const override { return text_.empty(); }
    void paint(Canvas& canvas) const override;

private:
    template<class T, class V>
    void change(T& field, V&& value) {
        if (!assign(*this, field, std::forward<V>(value))) return;
        natural_.reset();
        shown_.reset();
        contentsChanged();
    }
    Vector2 natural() const;    // in as many lines as the text has by itself
    const TextLayout& shown() const;
    Vector2 topLeft() const;
    Asset<Font> ownFont() const { return font_; }

    std::string text_;
    Asset<Font> font_;
    float fontSize_ = 15;
    float lineSpacing_ = 0;
    int lines_ = 0;
    FontStyle style_ = FontStyle::regular;
    Align align_ = Align::left;
    AlignY alignY_ = AlignY::middle;
    Overflow overflow_ = Overflow::shrink;
    bool markup_ = true;

    struct Shown {
        TextLayout layout;
        float fontSize;
        Vector2 size;
        bool isCut = false;
    };
    mutable std::optional<Vector2> natural_;
    mutable std::optional<Shown> shown_;
};

}

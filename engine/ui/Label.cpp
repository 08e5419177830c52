#include "engine/ui/Label.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Look.h"

namespace tess {

namespace {

// Smaller letters can't be read, so a text that is still too long is cut off.
constexpr float leastSize = 0.7f;

// Leaves out the lines that are too low, and the end of a line that is too long. True when something is missing then.
bool cutTo(Vector2 size, TextLayout& layout, const TextFormat& format) {
    size_t lines = std::max<size_t>(1, static_cast<size_t>((size.y + format.lineSpacing + 0.01f) / format.lineHeight()));
    const bool isTooHigh = layout.lines.size() > lines;
    if (isTooHigh) layout.lines.resize(lines);
    layout.letters.resize(layout.lines.back().end);
    if (layout.lines.size() > 1 || layout.size.x <= size.x + 0.01f) return isTooHigh;
    const char32_t dots = U'\u2026';
    const float width = format.font->advance(dots, format.style) * format.size;
    auto& letters = layout.letters;
    while (!letters.empty() && letters.back().pen.x + letters.back().advance > layout.lines[0].x + size.x - width)
        letters.pop_back();
    if (letters.empty()) return true;
    TextLayout::Letter last = letters.back();
    last.pen.x += last.advance;
    last.character = dots;
    last.advance = width;
    letters.push_back(last);
    layout.size.x = layout.lines[0].width = last.pen.x + width - layout.lines[0].x;
    return true;
}

}

void Label::describe(Describe<Label>& label) {
    label.property("text", &Label::text, &Label::setText)
        .property("size", &Label::fontSize, &Label::setFontSize)
        .property("style", &Label::style, &Label::setStyle)
        .property("font", &Label::ownFont, &Label::setFont)
        .property("lineSpacing", &Label::lineSpacing, &Label::setLineSpacing)
        .property("lines", &Label::lines, &Label::setLines)
        .property("align", &Label::align, &Label::setAlign)
        .property("alignY", &Label::alignY, &Label::setAlignY)
        .property("overflow", &Label::overflow, &Label::setOverflow)
        .property("markup", &Label::markup, &Label::setMarkup);
}

Asset<Font> Label::font() const { return font_ ? font_ : look().usedFont(); }

TextFormat Label::format() const {
    return {.font = font(), .size = fontSize_, .style = style_, .lineSpacing = lineSpacing_, .markup = markup_};
}

// A new text of the same size moves nothing, so counters cost no layout.
void Label::setText(std::string text) {
    if (text == text_ || isStandIn(*this)) return;
    std::optional<Vector2> before = natural_;
    text_ = std::move(text);
    natural_.reset();
    shown_.reset();
    if (before && natural() == *before)
        repaint();
    else
        contentsChanged();
}

Vector2 Label::natural() const {
    if (!natural_) natural_ = hasFont() ? measure(text_, format()) : Vector2(0);
    return *natural_;
}

Widget::Wanted Label::contents(Vector2 room) const {
    Vector2 size = natural();
    // A little more than the letters take, so that rounding breaks no line.
    size.x = std::ceil(size.x);
    if (size.x > room.x && lines_ != 1 && hasFont()) size = {room.x, measure(text_, format(), room.x).y};
    if (lines_ > 0 && hasFont()) size.y = std::min(size.y, static_cast<float>(lines_) * format().lineHeight());
    return {size.x, size.y, overflow_ != Overflow::grow};
}

const TextLayout& Label::shown() const {
    const Vector2 size = this->size();
    if (shown_ && shown_->size == size) return shown_->layout;
    TextFormat format = this->format();
    const bool wraps = lines_ != 1 && overflow_ != Overflow::grow;
    const Alignment alignment = static_cast<Alignment>(align_);
    auto arranged = [&] { return layOut(text_, format, wraps ? size.x : unlimited, alignment); };
    shown_ = Shown{arranged(), fontSize_, size};
    const Vector2 needed = shown_->layout.size, edge(0.01f);
    if (overflow_ == Overflow::shrink &&
        (needed.x > size.x + edge.x || needed.y > size.y + edge.y || shown_->layout.splitsWords)) {
        format.size = shown_->fontSize = fittingSize(text_, format, size, wraps, fontSize_ * leastSize);
        shown_->layout = arranged();
    }
    shown_->isCut = overflow_ != Overflow::grow && cutTo(size, shown_->layout, format);
    return shown_->layout;
}

float Label::shownFontSize() const {
    if (!hasFont() || isStandIn(*this)) return fontSize_;
    shown();
    return shown_->fontSize;
}

Rect Label::shownRect() const {
    if (text_.empty() || !hasFont()) return rect();
    const Vector2 size = shown().size, corner = topLeft();
    float left = size.x;
    for (const TextLayout::Line& line : shown().lines) left = std::min(left, line.x);
    return {corner.x + left, corner.y - size.y, size.x, size.y};
}

bool Label::isCut() const { return !text_.empty() && hasFont() && (shown(), shown_->isCut); }

Vector2 Label::topLeft() const {
    const TextLayout& layout = shown();
    const Rect area = rect();
    auto part = [](auto align) { return static_cast<float>(std::max(static_cast<int>(align), 1) - 1) / 2; };
    // A text with broken lines is already aligned in the width of the label.
    const bool isAligned = lines_ != 1 && overflow_ != Overflow::grow;
    return {area.x + (isAligned ? 0 : (area.width - layout.size.x) * part(align_)),
            area.y + area.height - (area.height - layout.size.y) * part(alignY_)};
}

void Label::paint(Canvas& canvas) const {
    if (text_.empty() || !hasFont()) return;
    const TextLayout& layout = shown();
    TextFormat format = this->format();
    format.size = shown_->fontSize;
    canvas.text(layout, format, topLeft(), textColor());
}

float Label::placeOf(size_t byte) const {
    if (!hasFont()) return 0;
    const TextLayout& layout = shown();
    float place = 0;
    for (const TextLayout::Letter& letter : layout.letters) {
        if (letter.source >= byte) return topLeft().x + letter.pen.x;
        place = letter.pen.x + letter.advance;
    }
    return topLeft().x + place;
}

size_t Label::byteAt(float place) const {
    if (!hasFont()) return 0;
    for (const TextLayout::Letter& letter : shown().letters) {
        if (place < topLeft().x + letter.pen.x + letter.advance / 2) return letter.source;
    }
    return text_.size();
}

}

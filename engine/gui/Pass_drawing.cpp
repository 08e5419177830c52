#include "engine/gui/Pass.h"

#include "engine/base/Clock.h"
#include "engine/graphics/TextLayout.h"

namespace tess::gui {

namespace {

constexpr Color ink{0.063f, 0.09f, 0.141f}, panel{0.086f, 0.125f, 0.184f, 0.86f}, grey{0.227f, 0.29f, 0.388f},
    white{0.949f, 0.961f, 0.98f}, dim{0.663f, 0.722f, 0.808f}, amber{1, 0.71f, 0.18f}, green{0.345f, 0.788f, 0.42f};

Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
Color shaded(Color color, float by) { return {color.r * by, color.g * by, color.b * by, color.a}; }

Rect inset(Rect area, float by) { return {area.x + by, area.y + by, area.width - by * 2, area.height - by * 2}; }

}

void Pass::draw(const Item& item) {
    const Rect pixels = toPixels(item.place, item.scale);
    const float unit = item.scale.y;
    const bool isHot = item.id && item.id == hot_, isPressed = isHot && item.id == pressed_;
    batch_.clip(item.clip ? std::optional(toPixels(*item.clip, item.scale)) : std::nullopt);
    auto fill = [&](Rect area, Color color) {
        batch_.use(nullptr);
        batch_.add(area, {0, 0, 1, 1}, toBytes(item.color * color));
    };

    switch (item.kind) {
    case Item::Kind::label: drawText(item, pixels, white, Alignment::left); break;
    case Item::Kind::box:
        fill(pixels, panel);
        drawText(item, pixels, white, Alignment::center);
        break;
    case Item::Kind::button: {
        // A block with a lit upper edge and a dark front, that goes down when it is pressed.
        float edge = std::round(2 * unit), front = std::round(4 * unit);
        Rect face{pixels.x, pixels.y + front, pixels.width, pixels.height - front};
        if (isPressed) face.y -= front;
        Color color = isHot ? shaded(grey, 1.35f) : grey;
        if (!isPressed) fill({pixels.x, pixels.y, pixels.width, front}, shaded(color, 0.72f));
        fill(face, color);
        fill({face.x, face.y + face.height - edge, face.width, edge}, shaded(color, 1.3f));
        drawText(item, face, white, Alignment::center);
        break;
    }
    case Item::Kind::toggle: {
        float height = std::round(controlHeight * 0.6f * unit), width = std::round(height * 1.85f);
        Rect track{pixels.x, pixels.y + std::round((pixels.height - height) / 2), width, height};
        fill(track, item.on ? green : grey);
        Rect knob = inset(track, std::round(2 * unit));
        knob.width = knob.height;
        if (item.on) knob.x = track.x + width - knob.width - std::round(2 * unit);
        fill(knob, item.on || isHot ? white : dim);
        float text = width + std::round(padding * unit);
        drawText(item, {pixels.x + text, pixels.y, pixels.width - text, pixels.height}, item.on || isHot ? white : dim,
                 Alignment::left);
        break;
    }
    case Item::Kind::field: {
        fill(pixels, ink);
        fill({pixels.x, pixels.y, pixels.width, std::round(2 * unit)}, item.on ? amber : grey);
        Item typed = item;
        if (item.on && pingPong(realTime(), 0.5f) > 0.25f) typed.text += '|';
        float margin = std::round(padding * unit);
        drawText(typed, {pixels.x + margin, pixels.y, pixels.width - margin, pixels.height}, white, Alignment::left);
        break;
    }
    case Item::Kind::picture:
        batch_.use(item.texture);
        batch_.add(pixels, {0, 0, 1, 1}, toBytes(item.color));
        break;
    case Item::Kind::scroll: break;
    case Item::Kind::bar: fill(pixels, grey); break;
    }
}

void Pass::drawText(const Item& item, const Rect& pixels, Color color, Alignment alignment) {
    if (item.text.empty() || !item.font) return;
    TextFormat format{.font = item.font, .size = textSize * item.scale.y, .markup = false};
    auto text = layOut(item.text, format, item.wraps ? pixels.width + 1 : unlimited);
    float x = alignment == Alignment::center ? (pixels.width - text.size.x) / 2 : 0;
    float y = item.wraps || item.kind == Item::Kind::label ? 0 : (pixels.height - text.size.y) / 2;
    Vector2 corner{std::round(pixels.x + x), std::round(pixels.y + pixels.height - y)};
    addText(batch_, text, format, corner, toBytes(item.color * color));
}

}

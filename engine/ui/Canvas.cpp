/*
 * Turns areas, pictures and text into vertices of a batch. Areas and pictures choose a texture
 * with batch_.use and then add corners, which go through place_, so moveTo has to come before a
 * widget draws. text and fill share letters_: text remembers the page of glyphs it used last, and
 * fill takes its plain colour from that page.
 */
#include "engine/ui/Canvas.h"

#include "engine/graphics/Batch.h"
#include "engine/graphics/Texture.h"
#include "engine/ui/Look.h"

#include <cmath>
#include <numbers>

namespace tess {

Rect partOf(Rect area, float amount, FillFrom from) {
    // The origin moves before the width shrinks, so that the right edge stays put: x 0 and width
    // 100 at 0.25 give x 75 and width 25. The top works the same way, and around leaves the area
    // whole.
    if (from == FillFrom::right) area.x += area.width * (1 - amount);
    if (from == FillFrom::top) area.y += area.height * (1 - amount);
    if (from == FillFrom::left || from == FillFrom::right) area.width *= amount;
    if (from == FillFrom::bottom || from == FillFrom::top) area.height *= amount;
    return area;
}

// Halves go up, also those that arithmetic has made a little smaller.
float Canvas::snap(float length) const { return std::floor(length * pixels_ + 0.501f) / pixels_; }

BatchVertex Canvas::corner(const Rect& area, const Rect& uv, Vector2 at, Color32 color) const {
    Vector2 place = place_({area.x + area.width * at.x, area.y + area.height * at.y});
    // Snapping comes after placing, since pixels belong to the batch's space. At 2 pixels a unit,
    // 3.3 becomes floor(7.101) / 2 = 3.5.
    if (place_.isPlain()) place = {snap(place.x), snap(place.y)};
    return {{place, 0}, {uv.x + uv.width * at.x, uv.y + uv.height * at.y}, color};
}

void Canvas::add(const Rect& area, const Rect& uv, Color32 top, Color32 low) {
    // A gradient with one clear end is still drawn.
    if (top.a == 0 && low.a == 0) return;
    batch_.add({corner(area, uv, {0, 0}, low), corner(area, uv, {0, 1}, top), corner(area, uv, {1, 1}, top),
                corner(area, uv, {1, 0}, low)});
}

void Canvas::fill(const Rect& area, Color top, Color low) {
    // Before any text has been drawn, asking for a glyph brings in a page. Without a font letters_
    // stays empty.
    if (float pen = 0; !letters_ && look().usedFont())
        letters_ = look().usedFont()->glyph('o', FontStyle::regular, 16, pen).texture;
    // Letters and areas of one texture are drawn together, but without a graphics card a large area is faster without a texture.
    constexpr float large = 200'000;    // pixels
    // The size is in units, hence the square: at 2 pixels a unit, 300 by 200 makes 240,000 pixels
    // and counts as large.
    const bool isLarge = area.width * area.height * pixels_ * pixels_ > large;
    batch_.use(isLarge ? nullptr : letters_);
    add(area, GlyphAtlas::white, toBytes(top), toBytes(low));
}

void Canvas::picture(const Rect& area, const Asset<Texture>& texture, const Rect& uv, Color color) {
    batch_.use(texture);
    add(area, uv, toBytes(color), toBytes(color));
}

void Canvas::part(const Rect& area, const Asset<Texture>& texture, const Rect& uv, Color color, float amount,
                  FillFrom from) {
    if (amount <= 0) return;
    batch_.use(texture);
    Color32 tint = toBytes(color);
    // The same share is cut from the area and from uv, so the picture is cropped and not squeezed.
    // A full circle goes the plain way as one rectangle.
    if (from == FillFrom::around && amount < 1)
        wedge(area, uv, tint, amount);
    else
        add(partOf(area, amount, from), partOf(uv, amount, from), tint, tint);
}

// Clockwise from the middle of the upper edge.
void Canvas::wedge(const Rect& area, const Rect& uv, Color32 color, float amount) {
    const float angle = amount * 2 * std::numbers::pi_v<float>;
    const Vector2 hand(std::sin(angle), std::cos(angle));
    // Dividing by the longer side stretches the hand to the edge of the unit square: an amount of
    // 0.125 ends at the corner (1, 1), and 0.25 at (1, 0.5).
    const Vector2 end = Vector2(0.5f) + hand * 0.5f / std::max(std::abs(hand.x), std::abs(hand.y));
    std::vector<BatchVertex> rim{corner(area, uv, {0.5f, 0.5f}, color), corner(area, uv, {0.5f, 1}, color)};
    const std::array<Vector2, 4> corners{Vector2(1, 1), Vector2(1, 0), Vector2(0, 0), Vector2(0, 1)};
    // The hand passes the corners at 1/8, 3/8, 5/8 and 7/8. An amount of 0.5 adds the two on the
    // right and ends at (0.5, 0).
    for (size_t i = 0; i < corners.size() && amount > 0.125f + 0.25f * static_cast<float>(i); ++i)
        rim.push_back(corner(area, uv, corners[i], color));
    rim.push_back(corner(area, uv, end, color));
    std::vector<uint32_t> triangles;
    // A fan around the middle, which is vertex 0: five points make three triangles.
    for (uint32_t i = 2; i < rim.size(); ++i) triangles.insert(triangles.end(), {0, i - 1, i});
    batch_.add(rim, triangles);
}

void Canvas::text(const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color color) {
    const size_t first = batch_.vertices().size();
    if (place_.isPlain()) {
        Vector2 corner = place_(topLeft);
        addText(batch_, layout, format, {snap(corner.x), snap(corner.y)}, toBytes(color), pixels_);
    } else {
        addText(batch_, layout, format, topLeft, toBytes(color), pixels_);
        // Turned or scaled text is laid out in the widget's own space, and then just the vertices
        // from first on are moved.
        batch_.move(first, [&](Vector3 point) { return Vector3(place_(point), 0); });
    }
    // Text that adds no vertices leaves letters_ alone, and the batch may have no section then.
    if (batch_.vertices().size() > first) letters_ = batch_.sections().back().texture;
}

}

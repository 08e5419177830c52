#pragma once

#include "engine/graphics/TextLayout.h"
#include "engine/ui/Placement.h"

namespace tess {

class Batch;
struct BatchVertex;

// The side from which a partly filled bar or picture begins; `around` fills it like the hand of a clock.
enum class FillFrom : uint8_t { left, right, bottom, top, around };
inline EnumNames enumNames(FillFrom) { return {{"left", 0}, {"right", 1}, {"bottom", 2}, {"top", 3}, {"around", 4}}; }

// The visible part of an area or a picture that is filled to `amount`.
Rect partOf(Rect area, float amount, FillFrom from);

inline Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// Widgets draw on a canvas, each in the space of its own object. Edges and letters that are neither turned nor scaled lie on
// whole pixels.
class Canvas {
public:
    Canvas(Batch& batch, float pixelsPerUnit) : batch_(batch), pixels_(pixelsPerUnit) {}
    void moveTo(const Placement& place) { place_ = place; }    // the widget's, in the space of the batch

    void fill(const Rect& area, Color color) { fill(area, color, color); }
    void fill(const Rect& area, Color top, Color low);
    void picture(const Rect& area, const Asset<Texture>& texture, const Rect& uv, Color color);
    void part(const Rect& area, const Asset<Texture>& texture, const Rect& uv, Color color, float amount, FillFrom from);
    void text(const TextLayout& layout, const TextFormat& format, Vector2 topLeft, Color color);

private:
    float snap(float length) const;
    void wedge(const Rect& area, const Rect& uv, Color32 color, float amount);
    BatchVertex corner(const Rect& area, const Rect& uv, Vector2 at, Color32 color) const;
    void add(const Rect& area, const Rect& uv, Color32 top, Color32 low);

    Batch& batch_;
    Asset<Texture> letters_;    // the page used last; it has a white spot for plain areas
    const float pixels_;
    Placement place_;
};

}

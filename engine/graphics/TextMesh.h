#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextLayout.h"

namespace tess {

// A text in the world: name plates, points that fly up. Cameras that look along the object's forward axis can read it.
// The material gives its colour.
class TextMesh : public Renderer {
    COMPONENT(TextMesh, Renderer)

public:
    std::string text;
    Asset<Font> font;    // none: the font Play
    FontStyle style = FontStyle::bold;
    float size = 0.25f;    // metres
    Alignment alignment = Alignment::center;
    Color ground{0, 0, 0, 0};    // a background that makes the letters readable everywhere

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

private:
    struct Look {
        std::string text;
        Asset<Font> font;
        FontStyle style;
        float size;
        Alignment alignment;
        Color ground;
        bool operator==(const Look&) const = default;
    };
    const Batch& batch() const;

    mutable Look drawn_{};
    mutable Batch batch_;
};

}

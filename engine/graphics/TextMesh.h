#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/TextLayout.h"

namespace tess {

// A text in the world: name plates, points that fly up. It is read by who looks along the object's forward axis, and takes
// the colour of its material.
class TextMesh : public Renderer {
    COMPONENT(TextMesh, Renderer)

public:
    std::string text;
    Asset<Font> font;             // none: Play
    FontStyle style = FontStyle::bold;
    float size = 0.25f;           // metres
    Alignment alignment = Alignment::center;
    Color ground{0, 0, 0, 0};    // behind the letters, so that they can be read before anything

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

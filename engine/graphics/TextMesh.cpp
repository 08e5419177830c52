#include "engine/graphics/TextMesh.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"

namespace tess {

void TextMesh::describe(Describe<TextMesh>& mesh) {
    mesh.field("text", &TextMesh::text)
        .field("font", &TextMesh::font)
        .field("style", &TextMesh::style)
        .field("size", &TextMesh::size)
        .field("alignment", &TextMesh::alignment)
        .field("ground", &TextMesh::ground);
}

const Batch& TextMesh::batch() const {
    Look look{text, font ? font : defaultFont(), style, size, alignment, ground};
    if (look == drawn_) return batch_;
    drawn_ = std::move(look);
    batch_.clear();
    if (!drawn_.font) return batch_;
    TextFormat format{.font = drawn_.font, .size = size, .style = style, .markup = false};
    auto layout = layOut(text, format, unlimited, alignment);
    float left = alignment == Alignment::center ? layout.size.x / 2 : alignment == Alignment::right ? layout.size.x : 0;
    if (ground.a > 0) {
        const float edge = size * 0.3f;
        batch_.use({});
        batch_.add(Rect{-left - edge, -layout.size.y / 2, layout.size.x + 2 * edge, layout.size.y}, {}, toBytes(ground));
    }
    addWorldText(batch_, layout, format, {-left, layout.size.y / 2}, {});
    return batch_;
}

Bounds TextMesh::bounds() const { return transformed(batch().bounds(), transform().matrix()); }

void TextMesh::collect(DrawList& list) const { list.add(batch(), transform().matrix(), 0, &usedMaterial()); }

}

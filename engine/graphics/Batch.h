#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Value.h"
#include "engine/graphics/GpuHandle.h"

#include <array>
#include <optional>
#include <span>

namespace tess {

class Texture;

enum class Blend : uint8_t { over, add };

struct BatchVertex {
    Vector3 position{0};
    Vector2 uv{0};
    Color32 color;
};

// Textured, coloured triangles that are drawn in the order of their adding: widgets, text, particles, trails. After a
// change they are sent to the graphics card at the next drawing, and stay there.
//
//     batch.use(atlas);
//     batch.add(Rect{0, 0, 80, 24}, Rect{0, 0.5f, 0.25f, 0.5f}, color);
//     ...
//     list.add(batch, transform().matrix());    // in Renderer::collect(), or drawInPixels(batch)
class Batch {
public:
    // Sets the texture of the triangles that follow; none is white. Neighbours with the same texture are drawn together.
    void use(const Asset<Texture>& texture, Blend blend = Blend::over);
    void clip(const std::optional<Rect>& area);    // clips what follows to an area, in the batch's x and y

    void add(std::span<const BatchVertex> vertices, std::span<const uint32_t> triangles);
    void add(const std::array<BatchVertex, 4>& corners);    // visible from both sides; corners go around the piece
    void add(const Rect& area, const Rect& uv = {0, 0, 1, 1}, Color32 color = {});

    // Moves all vertices from number `firstVertex` on.
    template<class Place>
    void move(size_t firstVertex, Place place) {
        for (size_t i = firstVertex; i < vertices_.size(); ++i) vertices_[i].position = place(vertices_[i].position);
        changed_ = true;
    }

    void clear();
    bool isEmpty() const { return triangles_.empty(); }
    Bounds bounds() const;

    struct Section {
        Asset<Texture> texture;
        Blend blend = Blend::over;
        std::optional<Rect> clip;
        uint32_t first = 0;    // number of the section's first corner
    };
    const std::vector<Section>& sections() const { return sections_; }
    const std::vector<BatchVertex>& vertices() const { return vertices_; }
    const std::vector<uint32_t>& triangles() const { return triangles_; }
    uint32_t onCard() const;    // the buffer on the graphics card, for drawing code

private:
    void open();

    std::vector<BatchVertex> vertices_;
    std::vector<uint32_t> triangles_;
    std::vector<Section> sections_;
    Section next_;
    mutable GpuHandle layout_, vertexBuffer_, triangleBuffer_;
    mutable bool changed_ = true;
};

}

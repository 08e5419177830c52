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

// Textured, coloured triangles that are drawn as they are, one after the other: widgets, text, particles, trails. It goes
// to the graphics card when it is drawn after a change, and stays there.
//
//     batch.use(atlas);
//     batch.add(Rect{0, 0, 80, 24}, Rect{0, 0.5f, 0.25f, 0.5f}, color);
//     ...
//     list.add(batch, transform().matrix());    // in Renderer::collect(), or drawInPixels(batch)
class Batch {
public:
    // For what follows. Without a texture it is white; neighbours of one kind are drawn together.
    void use(const Asset<Texture>& texture, Blend blend = Blend::over);
    void clip(const std::optional<Rect>& area);    // shows only what is inside, in the x and y of the batch

    void add(std::span<const BatchVertex> vertices, std::span<const uint32_t> triangles);
    void add(const std::array<BatchVertex, 4>& corners);    // around a four-cornered piece, seen from both sides
    void add(const Rect& area, const Rect& uv = {0, 0, 1, 1}, Color32 color = {});

    // Moves what was added from that vertex on.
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
        uint32_t first = 0;    // of its triangles' corners
    };
    const std::vector<Section>& sections() const { return sections_; }
    const std::vector<BatchVertex>& vertices() const { return vertices_; }
    const std::vector<uint32_t>& triangles() const { return triangles_; }
    uint32_t onCard() const;    // for drawing code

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

/*
 * Collects triangles in main memory and copies them to buffers on the graphics card when drawing
 * code asks for them. The texture, blend and clip set beforehand wait in next_ until an add, where
 * open() either extends the last section or starts another. Changes to the triangles set changed_
 * and onCard() resets it, so an unchanged batch is sent once and afterwards only its id is
 * returned.
 */
#include "engine/graphics/Batch.h"

#include "engine/graphics/sendBuffer.h"

#include <epoxy/gl.h>

#include <cstddef>

namespace tess {

void Batch::use(const Asset<Texture>& texture, Blend blend) {
    next_.texture = texture;
    next_.blend = blend;
}

void Batch::clip(const std::optional<Rect>& area) { next_.clip = area; }

// Begins a new section unless the last one fits the next triangles.
void Batch::open() {
    changed_ = true;
    if (!sections_.empty()) {
        const Section& last = sections_.back();
        if (last.texture == next_.texture && last.blend == next_.blend && last.clip == next_.clip) return;
    }
    // A section stores only its start, so this must run before the new corners are appended.
    next_.first = uint32_t(triangles_.size());
    sections_.push_back(next_);
}

void Batch::add(std::span<const BatchVertex> vertices, std::span<const uint32_t> triangles) {
    open();
    // Callers count corners from 0 within their own vertices, so the numbers are shifted: with 4
    // vertices already here, corner 2 becomes 6.
    uint32_t first = uint32_t(vertices_.size());
    vertices_.insert(vertices_.end(), vertices.begin(), vertices.end());
    for (uint32_t corner : triangles) triangles_.push_back(first + corner);
}

void Batch::add(const std::array<BatchVertex, 4>& corners) {
    static constexpr uint32_t triangles[] = {0, 1, 2, 2, 3, 0};
    add(corners, triangles);
}

void Batch::add(const Rect& area, const Rect& uv, Color32 color) {
    auto corner = [&](float x, float y) {
        return BatchVertex{
            {area.x + area.width * x, area.y + area.height * y, 0}, {uv.x + uv.width * x, uv.y + uv.height * y}, color};
    };
    add({corner(0, 0), corner(0, 1), corner(1, 1), corner(1, 0)});
}

// Also forgets the texture, blend and clip, so use() and clip() must be called again before the
// next add. The buffers on the card stay for reuse.
void Batch::clear() {
    vertices_.clear();
    triangles_.clear();
    sections_.clear();
    next_ = {};
    changed_ = true;
}

Bounds Batch::bounds() const {
    if (vertices_.empty()) return {};
    Vector3 low = vertices_[0].position, high = low;
    for (const BatchVertex& vertex : vertices_) {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    return Bounds::between(low, high);
}

uint32_t Batch::onCard() const {
    bool isNew = !layout_;
    if (isNew) {
        layout_ = GpuHandle(GpuHandle::Kind::vertexArray);
        vertexBuffer_ = GpuHandle(GpuHandle::Kind::buffer);
        triangleBuffer_ = GpuHandle(GpuHandle::Kind::buffer);
    }
    if (!isNew && !changed_) return layout_.id();
    changed_ = false;
    // The vertex array must be bound first, because it remembers the element buffer that is bound
    // after it.
    glBindVertexArray(layout_.id());
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_.id());
    sendBuffer(GL_ARRAY_BUFFER, std::as_bytes(std::span(vertices_)), true);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, triangleBuffer_.id());
    sendBuffer(GL_ELEMENT_ARRAY_BUFFER, std::as_bytes(std::span(triangles_)), true);
    // The vertex array refers to the buffers by id, so the inputs need describing only once,
    // whatever is sent later.
    if (isNew) {
        for (GLuint input : {0, 1, 3}) glEnableVertexAttribArray(input);
        glVertexAttribPointer(0, 3, GL_FLOAT, false, sizeof(BatchVertex),
                              reinterpret_cast<void*>(offsetof(BatchVertex, position)));
        glVertexAttribPointer(1, 2, GL_FLOAT, false, sizeof(BatchVertex),
                              reinterpret_cast<void*>(offsetof(BatchVertex, uv)));
        glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, true, sizeof(BatchVertex),
                              reinterpret_cast<void*>(offsetof(BatchVertex, color)));
    }
    return layout_.id();
}

}

#pragma once

#include <cstdint>
#include <utility>

namespace tess {

// The name of a resource on the graphics card, which is deleted with its owner. The card deletes all resources when a screen
// closes; handles from before that do nothing.
class GpuHandle {
public:
    enum class Kind : uint8_t { texture, buffer, vertexArray, frameBuffer, renderBuffer };

    GpuHandle() = default;
    explicit GpuHandle(Kind kind);
    GpuHandle(GpuHandle&& other) noexcept : id_(std::exchange(other.id_, 0)), context_(other.context_), kind_(other.kind_) {}
    GpuHandle& operator=(GpuHandle&& other) noexcept {
        std::swap(id_, other.id_);
        std::swap(context_, other.context_);
        std::swap(kind_, other.kind_);
        return *this;
    }
    ~GpuHandle();

    uint32_t id() const { return id_; }
    explicit operator bool() const { return id_ && context_ == context; }

    static uint32_t context;    // number of the current drawing screen; 0 while there is none

private:
    uint32_t id_ = 0;
    uint32_t context_ = 0;
    Kind kind_ = Kind::texture;
};

}

#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

#include <functional>
#include <optional>

namespace tess {

// The soft shadow below a figure. It gets wider and fainter while the figure is in the air.
class BlobShadow : public Renderer {
    COMPONENT(BlobShadow, Renderer)

public:
    float radius = 0.65f;
    float strength = 0.65f;
    uint32_t ground = 1u << 0 | 1u << 8;    // layers that take the shadow, one bit each; 0: a floor at the object's height

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

    // Returns how far below a point the ground is, if that is within `depth`. The physics sets this function.
    using Probe = std::function<std::optional<float>(Vector3 point, float depth, uint32_t layers)>;
    static void setProbe(Probe probe);

private:
    static constexpr float depth = 4;
    void cast() const;

    mutable std::optional<Vector3> castFrom_;
    mutable Batch batch_;
};

}

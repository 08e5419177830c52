#pragma once

#include "engine/graphics/Batch.h"
#include "engine/graphics/Renderer.h"

#include <functional>
#include <optional>

namespace tess {

// The soft shadow under somebody, on the ground below his feet. In the air it is wider and fainter.
class BlobShadow : public Renderer {
    COMPONENT(BlobShadow, Renderer)

public:
    float radius = 0.65f;
    float strength = 0.65f;
    uint32_t ground = 1u << 0 | 1u << 8;    // one bit for each layer that it falls on; 0: a floor where the object stands

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

    // How far below a point the ground is, when it is within this depth. Whoever knows of collisions gives it.
    using Probe = std::function<std::optional<float>(Vector3 point, float depth, uint32_t layers)>;
    static void setProbe(Probe probe);

private:
    static constexpr float depth = 4;
    void cast() const;

    mutable std::optional<Vector3> castFrom_;
    mutable Batch batch_;
};

}

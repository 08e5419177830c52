#pragma once

#include "engine/base/Asset.h"
#include "engine/base/Type.h"
#include "engine/base/Value.h"
#include "engine/base/maths.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

namespace tess {

// The ground on which a figure of a certain size can walk, baked from the colliders of a scene.
class NavigationMap : public Resource {
    RECORD(NavigationMap, Resource)

public:
    explicit NavigationMap(Bytes stored);    // throws when it is damaged
    ~NavigationMap() override;
    const Bytes& stored() const { return stored_; }

    static constexpr uint32_t allAreas = ~0u;    // bit n stands for area n
    // The nearest point on the ground, none when there is none within the radius.
    std::optional<Vector3> nearest(Vector3 point, float radius, uint32_t areas = allAreas) const;
    // The corners of the shortest way, both ends included; empty when no way leads there.
    std::vector<Vector3> path(Vector3 from, Vector3 to) const;

    struct Mesh;    // only this folder knows more of it
    Mesh& mesh() const { return *mesh_; }

private:
    Bytes stored_;
    std::unique_ptr<Mesh> mesh_;
};

}

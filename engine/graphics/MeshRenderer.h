#pragma once

#include "engine/graphics/Cover.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// Shows a mesh or a model:  <MeshRenderer mesh="models/crate"/>
class MeshRenderer : public Renderer {
    COMPONENT(MeshRenderer, Renderer)

public:
    Asset<Mesh> mesh;
    int order = 0;    // renderers with a higher order are drawn over others, at any distance

    bool showsCubes() const;    // true for a piece of a block world, which has its light in its vertices

    Bounds bounds() const override;
    void collect(DrawList& list) const override;
    void cover(Cover& cover) const override;

private:
    mutable Asset<Mesh> walled_;    // the mesh of these walls
    mutable std::vector<Wall> walls_;
};

}

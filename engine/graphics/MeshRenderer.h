#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// Shows a mesh or a model:  <MeshRenderer mesh="models/crate"/>
class MeshRenderer : public Renderer {
    COMPONENT(MeshRenderer, Renderer)

public:
    Asset<Mesh> mesh;
    int order = 0;    // higher ones draw over lower ones, whatever is nearer

    bool showsCubes() const;    // a piece of a block world, with the light in its vertices

    Bounds bounds() const override;
    void collect(DrawList& list) const override;
};

}

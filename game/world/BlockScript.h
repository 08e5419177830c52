#pragma once

#include "engine/scene/Template.h"
#include "game/world/GeometryGenerator.h"

namespace tess {

class CubeGenAssets;

// Draws a column of a block world and makes it solid. Each material has an object of its own.
class BlockScript : public Component {
    COMPONENT(BlockScript, Component)

public:
    // Templates of these objects: each has a MeshRenderer, and all but water a MeshCollider.
    Asset<Template> solidMeshObjTemplate, transSolidMeshObjTemplate, waterMeshObjTemplate;

    // Reuses the existing objects for the new meshes.
    void RefreshMeshes(GeometryGenerator::Meshes meshes, const CubeGenAssets& kit);

private:
    Object& makeObject(CubeMesh kind, const CubeGenAssets& kit);

    std::array<Ref<Object>, cubeMeshCount> objects_;
};

}

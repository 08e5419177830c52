/*
 * Keeps one object for each kind of mesh in a column of the world. RefreshMeshes has makeObject
 * create an object when its kind first has geometry, and from then on only swaps the mesh of that
 * object.
 */
#include "game/world/BlockScript.h"

#include "engine/graphics/Material.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/physics/MeshCollider.h"
#include "game/world/CubeGenAssets.h"

namespace tess {

void BlockScript::describe(Describe<BlockScript>& block) {
    block.field("solidMeshObjTemplate", &BlockScript::solidMeshObjTemplate)
        .field("transSolidMeshObjTemplate", &BlockScript::transSolidMeshObjTemplate)
        .field("waterMeshObjTemplate", &BlockScript::waterMeshObjTemplate);
}

void BlockScript::RefreshMeshes(GeometryGenerator::Meshes meshes, const CubeGenAssets& kit) {
    for (int i = 0; i < cubeMeshCount; ++i) {
        Ref<Object>& shown = objects_[i];
        // An object that exists gets even an empty mesh, because otherwise removed cubes would
        // stay visible and solid.
        if (meshes[i].positions.empty() && !shown) continue;
        if (!shown) shown = makeObject(CubeMesh(i), kit);
        Asset<Mesh> mesh = make<Mesh>(std::move(meshes[i]));
        shown->get<MeshRenderer>()->mesh = mesh;
        // The template for water has no collider, so there may be none to update.
        if (auto collider = shown->get<MeshCollider>()) collider->setMesh(mesh);
    }
}

// Solid, moreSolid and lava share the solid template and differ only in what is set below.
// moreSolid needs a third entry in cubesMat.
Object& BlockScript::makeObject(CubeMesh kind, const CubeGenAssets& kit) {
    const Asset<Template>& original = kind == CubeMesh::water         ? waterMeshObjTemplate
                                      : kind == CubeMesh::transparent ? transSolidMeshObjTemplate
                                                                      : solidMeshObjTemplate;
    Object& made = object().adopt(duplicate(original->root()));
    auto paint = [&](const Asset<Material>& material) { made.get<MeshRenderer>()->setMaterial(material); };
    switch (kind) {
    case CubeMesh::solid: paint(kit.cubesMat[0]); break;
    case CubeMesh::transparent: paint(kit.cubesMat[1]); break;
    case CubeMesh::moreSolid: paint(kit.cubesMat[2]); break;
    case CubeMesh::water: paint(kit.waterAnimMat); break;
    case CubeMesh::lava: {
        made.setName("lava");
        paint(kit.lavaMat);
        made.get<MeshRenderer>()->material()->color = {1, 0, 0, 1};
        // Used without a check, so the solid template must have a MeshCollider.
        auto collider = made.get<MeshCollider>();
        collider->setTrigger(true);
        collider->contactsOnly = true;    // bullets pass through
        break;
    }
    case CubeMesh::none: break;
    }
    return made;
}

}

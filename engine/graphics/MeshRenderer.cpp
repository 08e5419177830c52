#include "engine/graphics/MeshRenderer.h"

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"

namespace tess {

void MeshRenderer::describe(Describe<MeshRenderer>& renderer) {
    renderer.field("mesh", &MeshRenderer::mesh).field("order", &MeshRenderer::order);
}

bool MeshRenderer::showsCubes() const {
    const Asset<Texture>& texture = usedMaterial().texture;
    return mesh && texture && texture->isAtlas() && !mesh->colors().empty() && !mesh->paint();
}

Bounds MeshRenderer::bounds() const {
    return mesh ? transformed(mesh->bounds(), transform().matrix()) : Bounds{transform().position(), Vector3(0)};
}

void MeshRenderer::collect(DrawList& list) const {
    if (mesh) list.add(*mesh, usedMaterial(), transform().matrix(), order);
}

}

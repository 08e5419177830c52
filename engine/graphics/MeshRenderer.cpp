#include "engine/graphics/MeshRenderer.h"

#include "engine/base/Clock.h"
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

// The walls of a whole map are found over several frames.
void MeshRenderer::cover(Cover& cover) const {
    constexpr size_t atOnce = 5'000;    // triangles in a frame; they take less than half a millisecond
    static uint64_t frame = 0;
    static size_t searched = 0;
    if (!showsCubes() || usedMaterial().shader != Shader::solid) return;
    if (walled_ != mesh) {
        if (std::exchange(frame, frameNumber()) != frameNumber()) searched = 0;
        if (searched > atOnce) return;
        searched += mesh->triangles().size() / 3;
        walled_ = mesh;
        walls_ = wallsOf(*mesh);
    }
    cover.add(walls_, transform().matrix());
}

void MeshRenderer::collect(DrawList& list) const {
    if (mesh) list.add(*mesh, usedMaterial(), transform().matrix(), order);
}

}

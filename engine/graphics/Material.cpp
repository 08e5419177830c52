#include "engine/graphics/Material.h"

#include "engine/graphics/Texture.h"
#include "engine/graphics/Tiles.h"

namespace tess {

void Material::describe(Describe<Material>& material) {
    material.field("shader", &Material::shader)
        .field("texture", &Material::texture)
        .field("paint", &Material::paints)
        .field("offset", &Material::offset)
        .field("scale", &Material::scale)
        .field("flow", &Material::flow)
        .field("color", &Material::color)
        .field("tint", &Material::tint)
        .field("outline", &Material::outline);
}

void Material::loaded() {
    if (!paints.empty() && !texture) texture = make<Tiles>(paints);
}

}

#include "engine/graphics/dyes.h"

#include "engine/graphics/Tiles.h"

#include <algorithm>

namespace tess {

Asset<Material> dyedWith(const Material& dye, const Material& plain) {
    List<Paint> paints = plain.paints;
    for (Paint& paint : paints) {
        auto other = std::ranges::find(dye.paints, paint.name, &Paint::name);
        if (other != dye.paints.end()) paint = *other;
    }
    auto dyed = make<Material>(plain);
    dyed->texture = make<Tiles>(paints);
    dyed->paints = std::move(paints);
    return dyed;
}

}

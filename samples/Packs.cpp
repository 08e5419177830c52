#include "samples/Packs.h"

#include "engine/scene/World.h"

namespace tess::samples {

void Packs::describe(Describe<Packs>& loader) { loader.field("packs", &Packs::packs); }

void Packs::created() {
    for (int pack : packs) {
        const std::string number = std::to_string(pack);
        bundles_.push_back(Bundle::open(assetFolder() + "/assets" + number + ".bundle"));
        copy(bundles_.back()->load<Template>("packs/Assets" + number));
    }
}

}

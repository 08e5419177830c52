#pragma once

#include "engine/assets/Bundle.h"
#include "engine/base/List.h"
#include "engine/scene/Component.h"

namespace tess::samples {

// Brings packs that the game loads one after the other, so that a scene has them from its beginning.
class Packs : public Component {
    COMPONENT(Packs, Component)

public:
    List<int> packs;

protected:
    void created() override;

private:
    std::vector<Asset<Bundle>> bundles_;
};

}

#pragma once

#include "engine/assets/Bundle.h"
#include "engine/scene/Component.h"

namespace tess::samples {

// Adds a map to the scene, without a battle in it.
class MapVisit : public Component {
    COMPONENT(MapVisit, Component)

public:
    std::string map = "Yard";

protected:
    void start() override;

private:
    Asset<Bundle> bundle_;
};

}

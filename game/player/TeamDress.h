#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace tess {

// Colours a part of an avatar by its team.
class TeamDress : public Component {
    COMPONENT(TeamDress, Component)

public:
    List<Asset<Material>> mat;    // by team; the first one is the part's usual material

protected:
    void start() override;
};

}

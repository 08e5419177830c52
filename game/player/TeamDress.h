#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Material.h"
#include "engine/scene/Component.h"

namespace tess {

// On a part of an avatar whose colour tells the team.
class TeamDress : public Component {
    COMPONENT(TeamDress, Component)

public:
    List<Asset<Material>> mat;    // by team; the first one is what the part has anyway

protected:
    void start() override;
};

}

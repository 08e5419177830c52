#pragma once

#include "engine/scene/Component.h"

namespace tess {

// Tells the player that he is still alone, in battles that need opponents.
class HUDAlone : public Component {
    COMPONENT(HUDAlone, Component)

public:
    Ref<Object> line;

protected:
    void update() override;
};

}
